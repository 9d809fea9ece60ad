#pragma once

#include "framework/node.h"

namespace game {

/// Tells hits from the pushes that a vehicle gives itself: its jumps, and its own shells that burst nearby.
struct HitSource {
  /// `targets` are those of the ImpactEvent: the vehicle and, unless it jumps, what pushed it.
  static bool IsOther(const IEntity& vehicle, const NodeList<Node>& targets);
};

}  // namespace game
