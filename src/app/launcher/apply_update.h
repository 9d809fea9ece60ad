#pragma once

#include <filesystem>

#include "app/launcher/launcher_settings.h"
#include "platform/machine/files.h"
#include "services/files/file_transaction.h"

namespace game {

/// Installs an update. The old build has unpacked and started the new one, which now copies itself over the
/// installation, starts the game there, and ends.
class ApplyUpdate {
 public:
  using Path = std::filesystem::path;

  static constexpr int WaitTimeoutMs = 15000;   // for the old game to exit
  static constexpr int RetryTimeoutMs = 20000;  // for each file that is still in use
  static constexpr std::array ObsoleteFiles{"game.log"};

  static bool IsRequested();
  static void Run();

  /// Restores the old version if an update was interrupted, for example by a power failure. Returns true if the game
  /// restarts for that.
  static bool TakeBackUnfinished();

 private:
  void Install();
  void ReadArguments();
  void TakeLock();
  std::string AddedFiles(const Path& source) const;  // new files, one in each line
  void SaveExecutable();
  void CopyTree(const Path& source);
  void CopyWithRetry(const Path& source, const Path& target);
  void DeleteObsoleteFiles();
  void TakeBack(const std::exception& error);
  void Finish();
  static Path MarkOf(const Path& installation);  // file that exists during the update; lists the new files

  LauncherSettings result{.Version = "unknown"};
  FileTransaction files;
  FileStream lock;
  int oldProcess = 0;
  Path targetFolder, executable;  // empty if another process uses the installation
};

}  // namespace game
