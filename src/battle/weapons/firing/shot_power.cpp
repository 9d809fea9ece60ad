/*
 * Derives ShotPower from the charge at three moments: when the trigger state begins, when a shot
 * is fired, and when the trigger state ends, which resets it to 0.
 */
#include "battle/weapons/firing/shot_power.h"

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"

namespace game {

REGISTER(ShotPower);

namespace {

/// Sets the strength of weapons that depend on their charge.
class ShotPowerSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<ShotPower> Power;
    Has<WeaponCharge> Charge;
  };
  struct HeldNode : WeaponNode {
    Has<ImpactStrength> Impact;
    Has<TriggerFiringState> IsHeld;
  };
  ShotPowerSystem() {
    On<&ShotPowerSystem::Multiply>();
    On<&ShotPowerSystem::Take>();
    On<&ShotPowerSystem::Clear>();
  }
  void Multiply(ComponentAddedEvent&, HeldNode& weapon) {
    // A charge of 0.5 and an impulse of 200 give a power of 100.
    weapon.Power->Value = weapon.Charge->Value * weapon.Impact->Impulse;
  }
  // Replaces the product from Multiply with the bare charge, so a charge of 0.8 gives 0.8.
  void Take(FireEvent&, WeaponNode& weapon) { weapon.Power->Value = weapon.Charge->Value; }
  void Clear(ComponentRemovedEvent&, HeldNode& weapon) { weapon.Power->Value = 0; }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ShotPowerSystem);

}  // namespace game
