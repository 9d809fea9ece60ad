#pragma once

#include "framework/system.h"
#include "platform/physics/physics.h"

namespace game {

struct StaticHit;
struct TargetHit;
struct TargetingData;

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

/// How projectiles move; the base of their systems.
class Projectile : public EntityLookup {
 public:
  /// Starts as far ahead of the muzzle as the shooter's own speed carries it in one frame.
  static void Launch(ProjectileState& state, const Vector3& muzzle, const Vector3& direction, float standOff,
                     const Rigidbody& shooter);
  static void Step(ProjectileState& state);
  static void MoveTo(ProjectileState& state, const Vector3& point);  // along its line, up to its stand-off
  static void Reflect(ProjectileState& state, const StaticHit& surface);
  static void ApplyToHit(TargetHit& hit, const ProjectileState& state);

  bool ResolveTargetHit(IEntity& projectile, ProjectileState& state, const TargetingData& data);
  void SendSurfaceEvent(IEntity& projectile, const ProjectileState& state);
  void SendTargetEvent(IEntity& projectile, const ProjectileState& state, const std::shared_ptr<IEntity>& target);
  void Finish(IEntity& projectile);
};

}  // namespace game
