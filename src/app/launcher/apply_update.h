#pragma once

#include <filesystem>

#include "app/launcher/launcher_settings.h"
#include "platform/machine/files.h"
#include "services/files/file_transaction.h"

namespace game {

/// What the new build does when the old one has unpacked and started it: it copies itself over the installation, starts
/// the game there, and ends.
class ApplyUpdate {
 public:
  using Path = std::filesystem::path;

  static constexpr int WaitTimeoutMs = 15000;   // for the old game's end
  static constexpr int RetryTimeoutMs = 20000;  // for each file that somebody still uses
  static constexpr std::array ObsoleteFiles{"game.log"};

  static bool IsRequested();
  static void Run();

  /// An update that was cut off, by a power failure for example, is taken back. True when the game starts anew for it.
  static bool TakeBackUnfinished();

 private:
  void Install();
  void ReadArguments();
  void TakeLock();
  std::string AddedFiles(const Path& source) const;  // a line for each that the installation lacks
  void SaveExecutable();
  void CopyTree(const Path& source);
  void CopyWithRetry(const Path& source, const Path& target);
  void DeleteObsoleteFiles();
  void TakeBack(const std::exception& error);
  void Finish();
  static Path MarkOf(const Path& installation);  // is there while some files are new and some old; lists the added ones

  LauncherSettings result{.Version = "unknown"};
  FileTransaction files;
  FileStream lock;
  int oldProcess = 0;
  Path targetFolder, executable;  // none: the installation is not ours to touch
};

}  // namespace game
