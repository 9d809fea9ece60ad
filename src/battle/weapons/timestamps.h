#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// Components and events with the time of their creation, in milliseconds since the scene was loaded.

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

/// Returns the seconds since the component was created.
float Elapsed(const TimestampedComponent& stamp);

}  // namespace game
