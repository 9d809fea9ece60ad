#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

/// Restarts the game: after an update, or because a setting requires a restart.
struct Relauncher {
  using Path = std::filesystem::path;

  /// Starts the program, and passes on the switches in `CommandLineKeys::CarriedKeys`. Returns the process id.
  static int Relaunch(const Path& executable, std::vector<std::string> arguments = {});
  static void Restart();
  static std::string PlatformExecutableName(const Path& name);
  static void MakeExecutable(const Path& folder, const Path& executable);  // also libraries and scripts in the folder
  static void BackupPlayerLog();                                           // the next start overwrites the log
};

}  // namespace game
