#pragma once

#include "framework/event.h"

namespace game {

/// An event that knows when it was made.
struct TimestampedEvent : EcsEvent {
  int CreatedMs;  // since the scene was loaded
  TimestampedEvent();
  FIELDS(EcsEvent, CreatedMs)
};

}  // namespace game
