#include "battle/vehicle/turret/turret.h"

#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/weapons/weapon_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(TurretConfigComponent);

void TurretConfigComponent::Mend() {
  MendNumber("the turret's MaxSpeed", MaxSpeed, 0, 1e4f, 90);
  MendNumber("the turret's Acceleration", Acceleration, 0, 1e5f, 120);
}

float TurretMath::Wrap360(float angle) {
  if (!PhysicsUtil::IsFinite(angle)) return 0;
  angle = std::fmod(angle, 360.0f);
  if (angle < 0) angle += 360;
  return angle < 360 ? angle : 0;  // a tiny negative angle rounds up to the full turn
}
float TurretMath::Wrap180(float angle) { return std::fmod(std::fmod(angle, 360.0f) + 540, 360.0f) - 180; }

namespace {

/// Gives every weapon a turret that stands still, and counts its shots' pauses down.
class TurretSetUpSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Kind;
  };
  struct CooldownNode : Node {
    Has<ShotCooldown> Cooldown;
  };
  struct VehicleNode : Node {
    Has<MovementRevisionComponent> Revision;
  };
  TurretSetUpSystem() {
    On<&TurretSetUpSystem::AddTurretState>();
    On<&TurretSetUpSystem::CountDown>();
    On<&TurretSetUpSystem::ResetCooldown>();
  }

  void AddTurretState(ComponentAddedEvent&, WeaponNode& weapon) {
    weapon.Entity->AddComponentIfAbsent<TurretState>();
    weapon.Entity->AddComponentIfAbsent<TurretStabiliserComponent>();
  }
  void CountDown(FrameEvent& event, CooldownNode& weapon) {
    weapon.Cooldown->Value = std::max(weapon.Cooldown->Value - event.DeltaTime, 0.0f);
  }
  void ResetCooldown(MovementSnappedEvent&, VehicleNode&, Each<Joined<VehicleGroupComponent, CooldownNode>> weapon) {
    weapon->Cooldown->Value = 0;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TurretSetUpSystem);

}  // namespace game
