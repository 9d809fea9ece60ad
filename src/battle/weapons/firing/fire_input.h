#pragma once

#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "framework/node.h"
#include "model/vehicle/weapon_state.h"

namespace game {

/// The player's own vehicle: the fire key pulls the triggers of its weapons.
struct TriggerPersonNode : Node {
  Has<DriveInputComponent> Driver;
  Has<ControlEnabledComponent> IsEnabled;

  bool PullsTrigger(const IEntity& weapon) const;
  static bool IsSpent(const IEntity& weapon);  // whether this press of the key has already fired the weapon
};
/// A vehicle with a bot, which pulls the trigger while the shot would hit. The bot releases the trigger of a weapon
/// that fires on release, and of a weapon that fires only once for each press.
struct TriggerBotNode : Node {
  Has<BotBrain> Brain;
  Has<BotCombat> Combat;
  Has<ControlEnabledComponent> IsEnabled;
  Lacks<DriveInputComponent> HasNoPerson;

  bool PullsTrigger(const IEntity& weapon) const;
  static bool IsSpent(const IEntity&) { return false; }  // because the bot releases the trigger after each shot
};

// How weapons fire, for players and bots.

/// Fires as soon as its cooldown has ended.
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

/// Fires continuously while its gauge is not above the limit.
struct SustainedTriggerNode : Node {
  Has<WeaponGaugeValue> Gauge;
  Has<WeaponGaugeLimit> Limit;
  Has<ShotCooldown> Cooldown;

  bool IsReady() const { return !(Gauge->Value > Limit->Value) && !(Cooldown->Value > 0); }
};

/// Whether a held trigger fires the weapon again when its `ShotCooldown` has ended. A weapon without a pause fires only
/// once, because it would otherwise fire in every frame.
bool FiresWhileHeld(const IEntity& weapon);

}  // namespace game
