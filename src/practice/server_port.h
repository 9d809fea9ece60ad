#pragma once

#include <filesystem>
#include <string>

#include "framework/framework.h"
#include "platform/machine/files.h"

namespace game {

/// The port of the practice server that has opened the accounts, in a file next to them. Other games on this computer
/// use that server, so that their players meet.
class ServerPort {
 public:
  ServerPort(const std::filesystem::path& accounts, const std::filesystem::path& content);

  /// Returns the port, or 0 if no server of the same build is running. The server stays as long as this object exists.
  int Find();

  void Publish(int port);
  bool Withdraw();  // false, and changes nothing, if another process has found the port and still exists

 private:
  std::filesystem::path file;
  std::string build;  // a server of another build can speak another protocol
  FileStream hold;
};

}  // namespace game
