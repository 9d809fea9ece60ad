#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

/// Allows only one running game or update for each installation, with a lock file in its folder.
struct SingleInstanceLock {
  using Path = std::filesystem::path;

  static Path FileOf(const Path& installation);
  static bool IsHeldByOther();
  static bool Hold();       // until the process ends; false if another process holds the lock
  static void CallOther();  // brings the window of the running game to the front
  static bool Release();    // before a restart; false if this process did not hold the lock
};

}  // namespace game
