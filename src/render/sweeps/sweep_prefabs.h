#pragma once

#include "framework/framework.h"

namespace game {

/// Adds sweeps to the vehicles of this game. The server starts them.
struct SweepPrefabs {
  static void AddToHull(GameObject& hull);
  static void AddToTurret(GameObject& turret);
};

}  // namespace game
