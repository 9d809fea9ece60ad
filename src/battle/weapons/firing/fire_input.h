#pragma once

#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/weapon_state.h"
#include "framework/node.h"

namespace game {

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

}  // namespace game
