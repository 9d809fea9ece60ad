#pragma once

#include "framework/framework.h"

namespace game {

/// Plays without a player: presses the play button of the menu, drives to the nearest enemy, aims and shoots.
struct SelfDrive {
  static bool& IsOn();         // off by default
  static bool& PressesPlay();  // only presses the play button; has no effect while `IsOn`
};

/// Counts what the player's vehicle has done so far.
struct ShotRecord {
  int Shots = 0, Hits = 0;
  float Distance = 0;  // metres driven
  bool HasFought() const { return Shots > 0 && Distance > 10; }
  static ShotRecord& Current();
};

}  // namespace game
