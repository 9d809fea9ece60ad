#pragma once

#include <filesystem>

#include "framework/framework.h"

namespace game {

/// One installation, one game: who plays or updates it holds a lock file in its folder.
struct SingleInstanceLock {
  using Path = std::filesystem::path;

  static Path FileOf(const Path& installation);
  static bool IsHeldByOther();
  static bool Hold();       // until the process ends; false when another one was faster
  static void CallOther();  // brings its window to the front
  static bool Release();    // for the process that takes over; false when it was not held
};

}  // namespace game
