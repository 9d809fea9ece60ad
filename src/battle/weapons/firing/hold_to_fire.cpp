/*
 * Fires weapons whose trigger must first be held or released, and weapons whose shot follows after
 * a delay. HoldToFire moves a weapon through five states: its frame handlers watch trigger and
 * timers and switch the state, and adding the charged, shot or released state is what calls
 * FireWeapon. Going idle clears the timers for the next round. DelayedShot marks the weapon as
 * pending instead and fires when a delayed event arrives. Both build on the cooldown test and stop
 * notices of TriggerSystem, and both give up a started shot when the vehicle loses its player or
 * bot.
 */
#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_input.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/weapon_kinds.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/weapon_state.h"
#include "services/math/mend_number.h"
#include "services/scene/entity_extensions.h"

namespace game {

namespace {

template <class Shooter>
using Of = Joined<VehicleGroupComponent, Shooter>;

class TriggerSystem : public EntityLookup {
 protected:
  // A weapon without a ShotCooldown counts as cooled down.
  static bool IsCooling(const IEntity& weapon) {
    auto* cooldown = weapon.TryGetComponentOf<ShotCooldown>();
    return cooldown && cooldown->Value > 0;
  }
  void SendStopNotices(IEntity& weapon) {
    if (!weapon.HasComponentOf<FireNoticesEnabled>()) return;
    ScheduleEventOfType<FireStoppedEvent>(weapon);
    ScheduleEventOfType<FireStopFollowEvent>(weapon);
  }
};

/// Fires weapons whose trigger has to be held for a while.
class HoldToFire : public TriggerSystem {
 public:
  template <class Settings>
  struct KindNode : Node {
    Has<Settings> Hold;
  };
  struct ShotNode : Node {
    Has<ShotHold> Hold;
    Has<MuzzlePoints> Muzzles;
    Has<SceneObjectComponent> Barrel;
  };
  struct PressedNode : Node {
    Has<ReleasePoint> Point;
    Has<FirePressedState> IsPressed;
  };
  // Matches the charged, shot and released states, but also a weapon that has no state yet.
  // StartIdle does not cover a weapon with TimedHold alone, so TickTimed gives it its first
  // FireIdleState.
  struct TimedNode : Node {
    Has<TimedHold> Hold;
    Lacks<FireIdleState> IsBusy;
    Lacks<FirePressedState> IsReleased;  // the trigger can be held as long as the player wants
  };
  struct TimedOnlyNode : Node {
    Has<TimedHold> Hold;
    Has<FirePressedState> IsPressed;
    Lacks<HoldLevels> HasNoLevels;
    Lacks<ShotHold> HasNoShot;
    Lacks<ReleasePoint> HasNoRelease;
  };
  struct IdleNode : Node {
    Has<FireIdleState> IsIdle;
    Lacks<FireBlocked> IsFree;
  };
  struct StateNode : Node {
    Has<FireIdleState> IsIdle;
  };
  template <class State>
  struct FiringNode : Node {
    Has<State> Current;
  };
  template <class State>
  using Weapon = Each<Joined<VehicleGroupComponent, FiringNode<State>>>;

  HoldToFire()
      : states{&ClassOf<FireIdleState>(), &ClassOf<FirePressedState>(), &ClassOf<FireChargedState>(),
               &ClassOf<FireReleasedState>(), &ClassOf<FireShotState>()} {
    On<&HoldToFire::StartIdle>();
    On<&HoldToFire::ClearTimers>();
    On<&HoldToFire::FireCharged>();
    On<&HoldToFire::FireShot>();
    On<&HoldToFire::FireReleased>();
    On<&HoldToFire::Reset<FirePressedState>>();
    On<&HoldToFire::Reset<FireChargedState>>();
    On<&HoldToFire::Reset<FireReleasedState>>();
    On<&HoldToFire::Reset<FireShotState>>();
    Serve<TriggerPersonNode>();
    Serve<TriggerBotNode>();
  }
  template <class Shooter>
  void Serve() {
    On<&HoldToFire::PressIfHeld<Shooter>>();
    On<&HoldToFire::TickCharge<Shooter>>();
    On<&HoldToFire::TickShot<Shooter>>();
    On<&HoldToFire::TickRelease<Shooter>>();
    On<&HoldToFire::TickTimed<Shooter>>();
    On<&HoldToFire::TickTimedOnly<Shooter>>();
  }

  void StartIdle(ComponentAddedEvent&, AnyOf<KindNode<HoldLevels>, KindNode<ShotHold>, KindNode<ReleasePoint>> weapon) {
    SwitchToIdle(*weapon.Entity);
  }
  template <class Shooter>
  void PressIfHeld(FrameEvent&, IdleNode& weapon, Of<Shooter> shooter) {
    if (shooter->PullsTrigger(*weapon.Entity) && !IsCooling(*weapon.Entity))
      EntityExtensions::AddComponentOfType<FirePressedState>(*weapon.Entity, states);
  }

  // A release is quiet if Ceiling is above Level or Lockout is above 0: Ceiling 2 with Level 1 is
  // quiet, Ceiling 1 with Level 1 and Lockout 0 is not. While the trigger is held, the hold time
  // is counted before the cooldown is tested, so both run at the same time. A block only stops the
  // count and keeps the state.
  template <class Shooter>
  void TickCharge(FrameEvent& event, KindNode<HoldLevels>& weapon, Of<Shooter> shooter) {
    HoldLevels& hold = *weapon.Hold;
    if (!shooter->PullsTrigger(*weapon.Entity)) {
      const bool isQuiet = hold.Ceiling > hold.Level || hold.Lockout > 0;
      return isQuiet ? SwitchToIdle(*weapon.Entity) : GoIdle(*weapon.Entity);
    }
    if (weapon.Entity->HasComponentOf<FireBlocked>() || !HasHeldLongEnough(hold, event.DeltaTime)) return;
    if (hold.Level < 1 || IsCooling(*weapon.Entity)) return;
    // FireCharged has already fired when this state was added, so a weapon that is still charged
    // can only start over.
    if (weapon.Entity->HasComponentOf<FireChargedState>()) return Repeat(*weapon.Entity);
    EntityExtensions::AddComponentOfType<FireChargedState>(*weapon.Entity, states);
  }

  // Unlike in TickCharge, a block sends the weapon back to idle here, without stop notices.
  template <class Shooter>
  void TickShot(FrameEvent& event, ShotNode& weapon, Of<Shooter> shooter) {
    if (IdleIfBlocked(*weapon.Entity)) return;
    if (!shooter->PullsTrigger(*weapon.Entity)) return GoIdle(*weapon.Entity);
    if (!HasHeldLongEnough(*weapon.Hold, event.DeltaTime) || IsCooling(*weapon.Entity)) return;
    if (weapon.Entity->HasComponentOf<FireShotState>()) return Repeat(*weapon.Entity);
    // The fields are set before the switch because FireShot reads Value as the strength when the
    // state is added.
    auto shot = std::make_shared<FireShotState>();
    shot->Value = weapon.Hold->ShotValue;
    shot->Direction = BarrelPose(*weapon.Muzzles, *weapon.Barrel).Forward();
    EntityExtensions::SwitchComponent(*weapon.Entity, shot, states);
  }

  // The shot comes from letting go, so FirePressedState lasts as long as the trigger is held. A
  // block during that time drops the shot.
  template <class Shooter>
  void TickRelease(FrameEvent&, PressedNode& weapon, Of<Shooter> shooter) {
    if (!IdleIfBlocked(*weapon.Entity) && !shooter->PullsTrigger(*weapon.Entity))
      GoReleased(*weapon.Entity, weapon.Point->Position);
  }

  // For a weapon with a ReleasePoint, this is the time it stays busy after its shot, because
  // TimedNode leaves out the idle and pressed states.
  template <class Shooter>
  void TickTimed(FrameEvent& event, TimedNode& weapon, Of<Shooter>) {
    if (HasHeldLongEnough(*weapon.Hold, event.DeltaTime)) SwitchToIdle(*weapon.Entity);
  }

  /// Makes a weapon idle again that has no way of firing on release.
  template <class Shooter>
  void TickTimedOnly(FrameEvent&, TimedOnlyNode& weapon, Of<Shooter> shooter) {
    if (!shooter->PullsTrigger(*weapon.Entity)) SwitchToIdle(*weapon.Entity);
  }

  /// Restarts the hold time for each shot.
  void ClearTimers(ComponentAddedEvent&, StateNode& weapon) {
    ClearTimer<HoldLevels>(*weapon.Entity);
    ClearTimer<ShotHold>(*weapon.Entity);
    ClearTimer<TimedHold>(*weapon.Entity);
  }

  void FireCharged(ComponentAddedEvent&, FiringNode<FireChargedState>& weapon) { FireWeapon(*weapon.Entity); }
  void FireShot(ComponentAddedEvent&, FiringNode<FireShotState>& weapon) {
    FireWeapon(*weapon.Entity, weapon.Current->Value);
  }
  void FireReleased(ComponentAddedEvent&, FiringNode<FireReleasedState>& weapon) {
    FireWeapon(*weapon.Entity);
    // With a TimedHold, TickTimed ends the state later. Without one, the weapon goes idle at once
    // so that it can be pressed again.
    if (!weapon.Entity->HasComponentOf<TimedHold>()) SwitchToIdle(*weapon.Entity);
  }

  // Keeps a half-finished press from carrying over to the next shooter. No stop notices are sent.
  template <class State>
  void Reset(ComponentRemovedEvent&, AnyOf<TriggerPersonNode, TriggerBotNode>, Weapon<State> weapon) {
    SwitchToIdle(*weapon->Entity);
  }

 private:
  // Tests before it adds, so the frame that completes the time still returns false. With
  // HoldNeeded 0.1 and frames of 0.04 s, the timer reaches 0.04, 0.08 and 0.12, and the fourth
  // call returns true. With HoldNeeded 0, the first call does.
  template <class Hold>
  static bool HasHeldLongEnough(Hold& hold, float seconds) {
    MendNumber("a weapon's HoldTimer", hold.HoldTimer, 0, 1e6f, 0);
    MendNumber("a weapon's HoldNeeded", hold.HoldNeeded, 0, 3600, 0);
    if (hold.HoldNeeded <= hold.HoldTimer) return true;
    hold.HoldTimer += seconds;
    return false;
  }
  template <class Hold>
  static void ClearTimer(IEntity& weapon) {
    if (auto* hold = weapon.TryGetComponentOf<Hold>()) hold->HoldTimer = 0;
  }

  /// Makes the weapon idle, so that its held trigger starts the next shot.
  void Repeat(IEntity& weapon) {
    // A weapon without a pause keeps its fired state until the trigger is released, so one press
    // gives one shot.
    if (FiresWhileHeld(weapon)) SwitchToIdle(weapon);
  }
  void SwitchToIdle(IEntity& weapon) { EntityExtensions::AddComponentOfType<FireIdleState>(weapon, states); }
  void GoIdle(IEntity& weapon) {
    // The callers come here in each frame in which the trigger is not pulled. This test keeps them
    // from sending the notices again.
    if (weapon.HasComponentOf<FireIdleState>()) return;
    SwitchToIdle(weapon);
    SendStopNotices(weapon);
  }
  // Sends the position in a FireReleasedEvent where SendStopNotices would send a
  // FireStopFollowEvent.
  void GoReleased(IEntity& weapon, const Vector3& position) {
    EntityExtensions::AddComponentOfType<FireReleasedState>(weapon, states);
    if (!weapon.HasComponentOf<FireNoticesEnabled>()) return;
    ScheduleEventOfType<FireStoppedEvent>(weapon);
    FireReleasedEvent released;
    released.Position = position;
    ScheduleEvent(released, weapon);
  }
  bool IdleIfBlocked(IEntity& weapon) {
    if (!weapon.HasComponentOf<FireBlocked>()) return false;
    SwitchToIdle(weapon);
    return true;
  }

  // The states a weapon switches between. Each switch passes the whole group along with the new
  // state.
  const EntityExtensions::Group states;
};

// On the weapon from StartDelay until the shot leaves the barrel or is dropped.
struct ShotPendingMarker : PlainComponent {};

/// Fires weapons whose shot leaves the barrel some time after the trigger was pulled.
class DelayedShot : public TriggerSystem {
 public:
  struct ReadyNode : Node {
    Has<ShotDelay> Delay;
    Has<WeaponComponentJ> IsReady;
    Has<WeaponGaugeValue> Gauge;
    Has<WeaponGaugeLimit> Limit;
    Has<ShotCooldown> Cooldown;
  };
  struct WeaponNode : Node {
    Has<ShotDelay> Delay;
  };
  struct PendingNode : Node {
    Has<ShotPendingMarker> IsPending;
  };
  DelayedShot() {
    On<&DelayedShot::PullTrigger<TriggerPersonNode>>();
    On<&DelayedShot::PullTrigger<TriggerBotNode>>();
    On<&DelayedShot::StartDelay>();
    On<&DelayedShot::ReleaseShot>();
    On<&DelayedShot::DropShot>();
  }

  template <class Shooter>
  void PullTrigger(FrameEvent&, ReadyNode& weapon, Of<Shooter> shooter) {
    if (weapon.Gauge->Value > weapon.Limit->Value || weapon.Cooldown->Value > 0) return;
    if (!shooter->PullsTrigger(*weapon.Entity)) return;
    const bool isPausedByDelay = weapon.Delay->Seconds > 0;
    // A delay spaces the shots by itself, because ReadyNode does not match while it runs. Without
    // a delay, a weapon that has no pause would fire in each frame of a held key, so it gets one
    // shot for each press.
    if (!isPausedByDelay && Shooter::IsSpent(*weapon.Entity)) return;
    ScheduleEventOfTypeOnNode<DelayedFireEvent>(weapon);
  }
  void StartDelay(DelayedFireEvent&, WeaponNode& weapon) {
    MendNumber("the shot delay of a weapon", weapon.Delay->Seconds, 0, 3600, 0);
    // ReadyNode needs this component, so PullTrigger cannot start a second delay during the first.
    weapon.Entity->RemoveComponentIfPresent<WeaponComponentJ>();
    weapon.Entity->AddComponentIfAbsent<ShotPendingMarker>();
    NewEventOfType<DelayedShotEvent>().AttachNode(weapon).ScheduleDelayed(weapon.Delay->Seconds);
  }
  // Needs the marker, so a DelayedShotEvent that finds the weapon without it fires nothing.
  void ReleaseShot(DelayedShotEvent&, PendingNode& weapon) {
    IEntity& entity = *weapon.Entity;
    GetReady(entity);
    SendStopNotices(entity);
    FireWeapon(entity);
  }
  /// Cancels the delayed shot when the vehicle cannot be driven any more.
  void DropShot(ComponentRemovedEvent&, AnyOf<TriggerPersonNode, TriggerBotNode>,
                Each<Joined<VehicleGroupComponent, PendingNode>> weapon) {
    GetReady(*weapon->Entity);
  }

 private:
  // Undoes what StartDelay did to the weapon, so that PullTrigger can match it again.
  static void GetReady(IEntity& weapon) {
    weapon.RemoveComponentOf<ShotPendingMarker>();
    weapon.AddComponentIfAbsent<WeaponComponentJ>();
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 65, HoldToFire);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, DelayedShot);

}  // namespace game
