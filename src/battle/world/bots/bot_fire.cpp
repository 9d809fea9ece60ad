/*
 * Turns the decision in BotCombat::Fire, made by the bot's behaviour tree, into shots. Each frame,
 * one handler per kind of trigger finds the weapon's bot through the vehicle group and checks
 * whether the weapon is ready. Charged weapons also switch between the firing and idle states, and
 * Rest ends firing when the bot can no longer act.
 */
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_input.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"

namespace game {

namespace {

/// Fires the weapons of bots, by the same rules as for players.
class BotFireSystem : public EntityLookup {
 public:
  struct BotNode : Node {
    Has<BotCombat> Combat;
    Has<BotBrain> Brain;
    Has<ControlEnabledComponent> IsEnabled;
  };
  using BotOf = Joined<VehicleGroupComponent, BotNode>;
  struct ChargedTriggerNode : Node {
    Has<WeaponCharge> Charge;
    Has<ShotCooldown> Cooldown;
    Has<FireAllowedMarker> IsAllowed;
  };
  struct FiringNode : Node {
    Has<TriggerFiringState> IsFiring;
  };

  BotFireSystem() {
    On<&BotFireSystem::Fire>();
    On<&BotFireSystem::FireSustained>();
    On<&BotFireSystem::FireCharged>();
    On<&BotFireSystem::Rest>();
  }

  void Fire(FrameEvent&, PlainTriggerNode& weapon, BotOf bot) {
    if (!bot->Combat->Fire || weapon.Cooldown->Value > 0) return;
    FireWeapon(*weapon.Entity);
  }
  void FireSustained(FrameEvent&, SustainedTriggerNode& weapon, BotOf bot) {
    if (weapon.Entity->HasComponentOf<ShotDelay>()) return;  // DelayedShot fires this weapon
    if (!bot->Combat->Fire || !weapon.IsReady()) return;
    FireWeapon(*weapon.Entity);
    ScheduleEventOfTypeOnNode<FireSustainEvent>(weapon);
  }
  /// Waits until an empty charge has grown again. Holds the trigger a little longer than the target is in the line of
  /// fire.
  void FireCharged(FrameEvent&, ChargedTriggerNode& weapon, BotOf bot) {
    constexpr float enough = 0.8f;
    constexpr float hold = 0.5f;  // seconds
    BotCombat& combat = *bot->Combat;
    // Each frame with Fire set moves the end on: if Fire was last set at 10.0 s, the trigger is
    // held until 10.5 s.
    if (combat.Fire) combat.HoldsUntil = Time::Now() + hold;
    // Starting takes a charge above 0.8, but going on takes just more than 0. At a charge of 0.5
    // an idle weapon waits, while a firing one continues until it is empty.
    const float least = weapon.Entity->HasComponentOf<TriggerFiringState>() ? 0 : enough;
    const bool fires = Time::Now() < combat.HoldsUntil && weapon.Charge->Value > least;
    (fires ? TriggerState::EnterFiring : TriggerState::EnterIdle)(*weapon.Entity);
    // The weapon stays in the firing state between shots; the cooldown only spaces the shots.
    if (fires && weapon.Cooldown->Value <= 0) FireWeapon(*weapon.Entity);
  }
  // Without its BotNode the bot no longer reaches FireCharged, so a weapon still in the firing
  // state has to be set to idle here.
  void Rest(ComponentRemovedEvent&, BotNode&, Each<Joined<VehicleGroupComponent, FiringNode>> weapon) {
    TriggerState::EnterIdle(*weapon->Entity);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BotFireSystem);

}  // namespace game
