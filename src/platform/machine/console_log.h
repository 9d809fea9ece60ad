#pragma once

#include <filesystem>

#include "platform/core/debug.h"
#include "platform/machine/files.h"

namespace platform {

/// While it lives, what is logged goes into a file, starting with what this run has logged already.
class ConsoleLog {
 public:
  explicit ConsoleLog(const std::filesystem::path& path);
  ~ConsoleLog();
  ConsoleLog(const ConsoleLog&) = delete;
  ConsoleLog& operator=(const ConsoleLog&) = delete;

 private:
  void Write(const std::string& text, const std::string& trace, LogType type);

  FileStream file;  // closed when it cannot be written
  int listener = 0;
};

}  // namespace platform
