#pragma once

#include "framework/component.h"

namespace game {

/// A projectile in flight. It moves in a straight line.
struct ProjectileState : PlainComponent {
  Vector3 Position, Direction;
  float Travelled = 0;     // metres
  float LastStepTime = 0;  // seconds
  float StandOff = 0;      // metres between the projectile and the muzzle, or the hit surface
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
/// On a projectile: the id of its weapon's entity.
struct ShotSource : PlainComponent {
  std::int64_t Value = 0;
  FIELDS(PlainComponent, Value)
};
/// On a projectile while it flies. Added last and removed first.
struct ProjectileFlightMarker : PlainComponent {};
/// On a projectile that bounces off surfaces.
struct ProjectileBounceMarker : PlainComponent {};

}  // namespace game
