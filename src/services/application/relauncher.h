#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

/// Starts the game anew: after an update, or because a setting asks for it.
struct Relauncher {
  using Path = std::filesystem::path;

  /// With the switches of this process that every start carries over.
  static void Relaunch(const Path& executable, std::vector<std::string> arguments = {});
  static void Restart();  // this game
  static std::string PlatformExecutableName(const Path& name);
  static void MakeExecutable(const Path& folder, const Path& executable);  // and what else is run below the folder
  static void BackupPlayerLog();                                           // the next start empties it
};

}  // namespace game
