#pragma once

#include "framework/component.h"

namespace game {

/// A projectile in flight. It moves in a straight line.
struct ProjectileState : PlainComponent {
  Vector3 Position, Direction;
  float Travelled = 0;     // metres
  float LastStepTime = 0;  // seconds
  float StandOff = 0;      // metres that it keeps from the muzzle and from what it hits
  float Speed = 0;         // m/s
  int WeaponValue = 0;
  FIELDS(PlainComponent, Position, Direction, Travelled, LastStepTime, StandOff, Speed, WeaponValue)
};
struct ProjectileRange : PlainComponent {
  float Value = 300;  // metres
  FIELDS(PlainComponent, Value)
};
struct ProjectileSpec : PlainComponent {
  float StandOff = 0, Range = 0;
  FIELDS(PlainComponent, StandOff, Range)
};
/// Which weapon it comes from.
struct ShotSource : PlainComponent {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};
/// It flies: the last component that it gets, and the first that it loses.
struct ProjectileFlightMarker : PlainComponent {};
/// It turns back from surfaces.
struct ProjectileBounceMarker : PlainComponent {};

}  // namespace game
