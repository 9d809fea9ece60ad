/*
 * Decides whether a player or a bot pulls a weapon's trigger, and fires the player's plain and
 * sustained weapons directly. Weapons that charge, are held or fire with a delay ask PullsTrigger
 * from their own systems instead. FiresWhileHeld separates weapons that repeat under a held
 * trigger from those that need a new press.
 */
#include "battle/weapons/firing/fire_input.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"

namespace game {

namespace {

struct OwnVehicleNode : Node {
  Has<DriveInputComponent> Driver;
  Has<ControlEnabledComponent> IsEnabled;
};

/// Fires the player's weapons while the fire key is held.
class FireInputSystem : public EntityLookup {
 public:
  FireInputSystem() {
    On<&FireInputSystem::FireWhileHeld>();
    On<&FireInputSystem::FireSustained>();
  }

  void FireWhileHeld(FrameEvent&, OwnVehicleNode&, Each<Joined<VehicleGroupComponent, PlainTriggerNode>> weapon) {
    if (weapon->Cooldown->Value > 0 || !Input->IsActionHeld(WeaponActions::Fire)) return;
    if (TriggerPersonNode::IsSpent(*weapon->Entity)) return;
    FireWeapon(*weapon->Entity);
  }
  void FireSustained(FrameEvent&, OwnVehicleNode&, Each<Joined<VehicleGroupComponent, SustainedTriggerNode>> weapon) {
    if (weapon->Entity->HasComponentOf<ShotDelay>()) return;  // DelayedShot fires this weapon
    if (!weapon->IsReady() || Input->ActionAmount(WeaponActions::Fire) == 0) return;
    if (TriggerPersonNode::IsSpent(*weapon->Entity)) return;
    FireWeapon(*weapon->Entity);
    ScheduleEventOfTypeOnNode<FireSustainEvent>(*weapon);
  }

  // Static and public because TriggerPersonNode reads the fire key through it.
  static inline Injected<IInputService> Input;
};

}  // namespace

bool TriggerPersonNode::PullsTrigger(const IEntity&) const {
  return FireInputSystem::Input->IsActionHeld(WeaponActions::Fire);
}
// A weapon without a pause may fire only while the input service reports the press itself, not for
// as long as the key is held.
bool TriggerPersonNode::IsSpent(const IEntity& weapon) {
  return !FiresWhileHeld(weapon) && !FireInputSystem::Input->IsActionTriggered(WeaponActions::Fire);
}
bool TriggerBotNode::PullsTrigger(const IEntity& weapon) const {
  // A weapon with a ReleasePoint fires on release, so the bot lets go as soon as the weapon is in
  // FirePressedState.
  if (!Combat->Fire || (weapon.HasComponentOf<ReleasePoint>() && weapon.HasComponentOf<FirePressedState>()))
    return false;
  const auto* pause = weapon.TryGetComponentOf<ShotCooldown>();
  return FiresWhileHeld(weapon) || !pause || !(pause->Value > 0);
}

// Reads the configured pause, not the one still running: 0.2 gives true, while 0 or missing
// settings give false.
bool FiresWhileHeld(const IEntity& weapon) {
  const auto* pause = weapon.TryGetComponentOf<ShotCooldownSettings>();
  return pause && pause->Seconds > 0;
}

INSTALL("BattleInstaller.RegisterCoreSystems", 500, FireInputSystem);

}  // namespace game
