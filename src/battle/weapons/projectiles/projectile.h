#pragma once

#include "battle/weapons/projectiles/projectile_state.h"
#include "framework/system.h"
#include "platform/physics/physics.h"

namespace game {

struct StaticHit;
struct TargetHit;
struct TargetingData;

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
