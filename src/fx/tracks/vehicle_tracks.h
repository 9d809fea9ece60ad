#pragma once

#include "framework/framework.h"

namespace game {

struct HullKind;

/// Tracks and wheels of a vehicle, for the build function of its visible hull.
struct VehicleTracks {
  static void AddToHull(GameObject& hull, const HullKind& kind);
};

}  // namespace game
