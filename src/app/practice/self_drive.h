#pragma once

#include "framework/framework.h"

namespace game {

/// Plays at the keys while no person can: drives to the nearest enemy, aims and shoots.
struct SelfDrive {
  static bool& IsOn();  // off unless the program says so
};

/// What the player's vehicle has done so far.
struct ShotRecord {
  int Shots = 0, Hits = 0;
  static ShotRecord& Current();
};

}  // namespace game
