#pragma once

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/weapon_state.h"
#include "battle/world/bots/bot_brain.h"
#include "framework/node.h"

namespace game {

/// The person at this machine, who pulls triggers with the fire key.
struct TriggerPersonNode : Node {
  Has<DriveInputComponent> Driver;
  Has<ControlEnabledComponent> IsEnabled;

  bool PullsTrigger(const IEntity& weapon) const;
};
/// A bot: it pulls them while it would hit, and lets go where that makes the shot.
struct TriggerBotNode : Node {
  Has<BotBrain> Brain;
  Has<BotCombat> Combat;
  Has<ControlEnabledComponent> IsEnabled;
  Lacks<DriveInputComponent> HasNoPerson;

  bool PullsTrigger(const IEntity& weapon) const;
};

// Which weapons fire how, whoever pulls their trigger.

/// Fires whenever it has cooled down.
struct PlainTriggerNode : Node {
  Has<ShotCooldown> Cooldown;
  Lacks<WeaponReadiness> DoesNotCharge;
  Lacks<WeaponGaugeValue> HasNoGauge;
  Lacks<WeaponCharge> HasNoCharge;
  Lacks<HoldLevels> IsNotHeldForLevels;
  Lacks<ShotHold> IsNotHeldForShots;
  Lacks<ReleasePoint> IsNotReleased;
  Lacks<TimedHold> IsNotTimed;
};

/// Fires on and on while its gauge allows it.
struct SustainedTriggerNode : Node {
  Has<WeaponGaugeValue> Gauge;
  Has<WeaponGaugeLimit> Limit;
  Has<ShotCooldown> Cooldown;

  bool IsReady() const { return !(Gauge->Value > Limit->Value) && !(Cooldown->Value > 0); }
};

/// Whether a held trigger fires the weapon again once its `ShotCooldown` has ended. A weapon without a pause between
/// its shots fires once, or it would fire with every frame.
bool FiresWhileHeld(const IEntity& weapon);

}  // namespace game
