#pragma once

#include "framework/framework.h"

namespace game {

struct HullKind;

/// Adds tracks and wheels to a vehicle. For the build function of its visible hull.
struct VehicleTracks {
  static void AddToHull(GameObject& hull, const HullKind& kind);
};

}  // namespace game
