#pragma once

#include "framework/event.h"

namespace game {

/// An event that knows when it was made.
struct TimestampedEvent : EcsEvent {
  int CreatedMs;  // since the scene was loaded
  TimestampedEvent();
  FIELDS(EcsEvent, CreatedMs)
};

/// A shot into a direction, in a frame that gives it its random numbers.
struct StampedDirectionEvent : TimestampedEvent {
  Vector3 Direction;
  int Frame = 0;
  FIELDS(TimestampedEvent, Direction, Frame)
};

}  // namespace game
