#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// Components and events that know when they were made: milliseconds since the scene was loaded.

struct TimestampedComponent : PlainComponent {
  int CreatedMs;
  TimestampedComponent();
  FIELDS(PlainComponent, CreatedMs)
};
struct TimestampedEvent : EcsEvent {
  int CreatedMs;
  TimestampedEvent();
  FIELDS(EcsEvent, CreatedMs)
};

/// Seconds since the component was made.
float Elapsed(const TimestampedComponent& stamp);

}  // namespace game
