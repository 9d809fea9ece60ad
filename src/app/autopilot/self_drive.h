#pragma once

#include "framework/framework.h"

namespace game {

/// Plays while no person can: presses the play button of the menu, drives to the nearest enemy, aims and shoots.
struct SelfDrive {
  static bool& IsOn();         // off unless the program says so
  static bool& PressesPlay();  // only that; who drives does it anyway
};

/// What the player's vehicle has done so far.
struct ShotRecord {
  int Shots = 0, Hits = 0;
  float Distance = 0;  // driven, in metres
  bool HasFought() const { return Shots > 0 && Distance > 10; }
  static ShotRecord& Current();
};

}  // namespace game
