/*
 * Gives weapons their turret components and holds the angle arithmetic and the bookkeeping of what
 * other clients were told.
 */
#include "battle/vehicle/turret/turret.h"

#include "battle/vehicle/safe_physics.h"
#include "framework/system.h"
#include "model/vehicle/weapon_state.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(TurretConfigComponent);

void TurretState::NoteTold(bool isAngleKnown) {
  // Other clients accelerate from 0 after a new axis, so their estimated speed restarts, too.
  if (std::exchange(LastSentAxis, EffectiveAxis) != EffectiveAxis) SpeedElsewhere = 0;
  if (isAngleKnown) AngleElsewhere = Angle;
}

void TurretConfigComponent::Mend() {
  MendNumber("the turret's MaxSpeed", MaxSpeed, 0, 1e4f, 90);
  MendNumber("the turret's Acceleration", Acceleration, 0, 1e5f, 120);
}

float TurretMath::Wrap360(float angle) {
  if (!PhysicsUtil::IsFinite(angle)) return 0;
  angle = std::fmod(angle, 360.0f);
  // `fmod` keeps the sign: -30 stays -30 and becomes 330 here.
  if (angle < 0) angle += 360;
  return angle < 360 ? angle : 0;  // a tiny negative angle plus 360 is rounded to 360
}
// Adding 540 makes the value positive before the second `fmod`: 270 gives 810, then 90, then -90.
// An input of 180 gives -180.
float TurretMath::Wrap180(float angle) { return std::fmod(std::fmod(angle, 360.0f) + 540, 360.0f) - 180; }

namespace {

/// Gives every weapon a turret at rest.
class TurretSetUpSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Kind;
  };
  TurretSetUpSystem() { On<&TurretSetUpSystem::AddTurretState>(); }

  void AddTurretState(ComponentAddedEvent&, WeaponNode& weapon) {
    // An existing state is kept.
    weapon.Entity->AddComponentIfAbsent<TurretState>();
    weapon.Entity->AddComponentIfAbsent<TurretStabiliserComponent>();
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, TurretSetUpSystem);

}  // namespace game
