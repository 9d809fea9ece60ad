#pragma once

#include "framework/node.h"

namespace game {

/// Distinguishes hits by others from pushes that a vehicle gives itself, by jumping or by its own explosions.
struct HitSource {
  /// Whether another vehicle or object has pushed the vehicle. `targets` are all entities that received the
  /// ImpactEvent.
  static bool IsOther(const IEntity& vehicle, const NodeList<Node>& targets);
};

}  // namespace game
