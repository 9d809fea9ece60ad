#pragma once

#include "framework/component.h"
#include "services/loop/game_time.h"

namespace game {

/// A component that knows when it was made.
struct TimestampedComponent : PlainComponent {
  int CreatedMs;  // since the scene was loaded
  TimestampedComponent();
  FIELDS(PlainComponent, CreatedMs)
};
struct TimestampedFlagComponent : TimestampedComponent {
  bool Flag = false;
  FIELDS(TimestampedComponent, Flag)
};
/// A weapon that was ready when the fire key was held: it shoots.
struct TimestampedValueComponent : TimestampedComponent {
  GameTime Time;
  FIELDS(TimestampedComponent, Time)
};

}  // namespace game
