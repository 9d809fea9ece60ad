#pragma once

#include "battle/weapons/targeting/targeting_data.h"

namespace game {

/// To the weapon: starts a targeting pass in this direction.
struct DirectedShotEvent : TargetingEvent {
  DirectedShotEvent(TargetingData& data, const Vector3& direction) : TargetingEvent(data), Direction(direction) {}
  Vector3 Direction;
};
struct DirectedCastEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};
struct DirectedResolveEvent : TargetingEvent {
  using TargetingEvent::TargetingEvent;
};

/// To the weapon: starts a targeting pass towards a point.
struct AimPointTargetingEvent : TargetingEvent {
  AimPointTargetingEvent(TargetingData& data, const Vector3& point) : TargetingEvent(data), Point(point) {}
  Vector3 Point;
};

}  // namespace game
