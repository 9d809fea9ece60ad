#pragma once

#include "battle/weapons/projectiles/projectile_state.h"
#include "framework/system.h"
#include "platform/physics/physics.h"

namespace game {

struct StaticHit;
struct TargetHit;
struct TargetingData;

/// Base of the projectile systems, with functions that move projectiles.
class Projectile : public EntityLookup {
 public:
  /// Places a new projectile in front of the muzzle, as far ahead as the shooter moves in one frame.
  static void Launch(ProjectileState& state, const Vector3& muzzle, const Vector3& direction, float standOff,
                     const Rigidbody& shooter);
  static void Step(ProjectileState& state);
  static void MoveTo(ProjectileState& state, const Vector3& point);  // along its line, up to StandOff before the point
  static void Reflect(ProjectileState& state, const StaticHit& surface);
  static void ApplyToHit(TargetHit& hit, const ProjectileState& state);

  bool ResolveTargetHit(IEntity& projectile, ProjectileState& state, const TargetingData& data);
  void SendSurfaceEvent(IEntity& projectile, const ProjectileState& state);
  void SendTargetEvent(IEntity& projectile, const ProjectileState& state, const std::shared_ptr<IEntity>& target);
  void Finish(IEntity& projectile);
};

}  // namespace game
