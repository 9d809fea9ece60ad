#pragma once

#include "framework/framework.h"

namespace game {

/// Lets the vehicles of this game show a sweep while the server wants one.
struct SweepPrefabs {
  static void AddToHull(GameObject& hull);
  static void AddToTurret(GameObject& turret);
};

}  // namespace game
