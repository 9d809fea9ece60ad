#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the battle's entity.
struct SpawnAreaSettings : PlainComponent, SharedMarker {
  float MinimumDistance = 0;  // metres to the nearest vehicle
  FIELDS(PlainComponent, MinimumDistance)
};
/// On a vehicle that has appeared too close to another vehicle, or above a hole. Asks the server for another place.
struct SpawnAreaBlocked : PlainComponent, SharedMarker {};

struct SpawnArea {
  static bool IsFree(const Vector3& point, std::span<const Vector3> others, const SpawnAreaSettings& settings);
  static void MarkBlocked(class IEntity& entity);
  static void MarkFree(IEntity& entity);
};

}  // namespace game
