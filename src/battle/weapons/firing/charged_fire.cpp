/*
 * Counts down the pause between shots and runs the cycle of weapons that charge before they fire.
 * A FireEvent sets the ShotCooldown, which falls in each frame. A charging weapon moves from
 * ResetState to ReadyToFireState, to TimestampedValueComponent once its readiness is 1, to
 * FiringState and to TimestampedFlagComponent. After a shot, a weapon with ReadinessSettings
 * passes through DrainingState back to ResetState, while other releases lead straight to
 * ReadyToFireState. The two systems meet in ShotCooldown: a requested shot waits until it is 0.
 */
#include "battle/vehicle/sync/movement.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_input.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "services/loop/frame_tickers.h"
#include "services/math/mend_number.h"
#include "services/scene/entity_extensions.h"

namespace game {

namespace {

/// Makes weapons pause after each shot.
class ShotCooldownSystem : public EntityLookup {
 public:
  struct CooldownNode : Node {
    Has<ShotCooldown> Cooldown;
  };
  struct WeaponNode : CooldownNode {
    Has<ShotCooldownSettings> Settings;
  };
  struct SingleShotNode : CooldownNode {
    Lacks<WeaponCharge> IsNoStream;
  };
  struct VehicleNode : Node {
    Has<MovementRevisionComponent> Revision;
  };
  ShotCooldownSystem() {
    OnLate<&ShotCooldownSystem::StartCooldown>();
    // StartCooldown writes the same Value. With Seconds at 0, the reverse order would overwrite
    // the bot's 0.5 with 0.
    OnLate<&ShotCooldownSystem::LetBotRelease>().After<&ShotCooldownSystem::StartCooldown>();
    On<&ShotCooldownSystem::CountDown>();
    On<&ShotCooldownSystem::ResetCooldown>();
  }
  void StartCooldown(FireEvent&, WeaponNode& weapon) {
    MendNumber("the shot cooldown's Seconds", weapon.Settings->Seconds, 0, 3600, 1);
    weapon.Cooldown->Value = weapon.Settings->Seconds;
  }
  /// Lets a bot wait before it presses again, if its weapon fires only once for each press.
  void LetBotRelease(FireEvent&, SingleShotNode& weapon, Joined<VehicleGroupComponent, TriggerBotNode>) {
    // While this is above 0, TriggerBotNode::PullsTrigger returns false for such a weapon, so the
    // bot lets go for half a second.
    if (!FiresWhileHeld(*weapon.Entity)) weapon.Cooldown->Value = 0.5f;  // seconds
  }
  void CountDown(FrameEvent& event, CooldownNode& weapon) {
    // Stops at 0: with 0.01 s left and a frame of 0.03 s, the result is 0, not -0.02.
    weapon.Cooldown->Value = std::max(weapon.Cooldown->Value - event.DeltaTime, 0.0f);
  }
  void ResetCooldown(MovementSnappedEvent&, VehicleNode&, Each<Joined<VehicleGroupComponent, CooldownNode>> weapon) {
    weapon->Cooldown->Value = 0;
  }
};

/// Fires weapons that charge before each shot, while their trigger is held.
class ChargedFireSystem : public EntityLookup {
 public:
  template <class State>
  struct InState : Node {
    Has<WeaponReadiness> Readiness;
    Has<State> Current;
  };
  struct WeaponNode : Node {
    Has<WeaponReadiness> Readiness;
  };
  // DrainingState is the only state that stops charging, so the readiness also rises while the
  // weapon waits for its trigger or cooldown.
  struct ChargingNode : Node {
    Has<WeaponReadiness> Readiness;
    Has<ReadinessSettings> Settings;
    Lacks<DrainingState> IsCharging;
  };
  struct DrainingNode : Node {
    Has<WeaponReadiness> Readiness;
    Has<ReadinessSettings> Settings;
    Has<DrainingState> Current;
  };
  struct RequestNode : Node {
    Has<WeaponReadiness> Readiness;
    Has<TimestampedValueComponent> Request;
    Has<ShotCooldown> Cooldown;
  };
  template <class Shooter>
  using Of = Joined<VehicleGroupComponent, Shooter>;
  template <class State>
  using Weapon = Each<Joined<VehicleGroupComponent, InState<State>>>;

  ChargedFireSystem() {
    On<&ChargedFireSystem::Prepare>();
    On<&ChargedFireSystem::Forget>();
    On<&ChargedFireSystem::PauseReady>();
    On<&ChargedFireSystem::PauseFiring>();
    On<&ChargedFireSystem::ShootAtOnce>();
    On<&ChargedFireSystem::ShootWhenCool>();
    On<&ChargedFireSystem::Reset<ReadyToFireState>>();
    On<&ChargedFireSystem::Reset<TimestampedValueComponent>>();
    On<&ChargedFireSystem::Reset<FiringState>>();
    On<&ChargedFireSystem::Reset<DrainingState>>();
    On<&ChargedFireSystem::LeaveStandby>();
    Serve<TriggerPersonNode>();
    Serve<TriggerBotNode>();
  }
  // TriggerPersonNode needs DriveInputComponent and TriggerBotNode must lack it, so one vehicle
  // never matches both and its weapons do not charge twice in a frame.
  template <class Shooter>
  void Serve() {
    On<&ChargedFireSystem::PressTrigger<Shooter>>();
    On<&ChargedFireSystem::RequestShot<Shooter>>();
    On<&ChargedFireSystem::EndFiring<Shooter>>();
    On<&ChargedFireSystem::Charge<Shooter>>();
    On<&ChargedFireSystem::Drain<Shooter>>();
    On<&ChargedFireSystem::EndDraining<Shooter>>();
    On<&ChargedFireSystem::LeaveStandbyOfNew<Shooter>>();
    On<&ChargedFireSystem::GetReadyAfterReset<Shooter>>();
    On<&ChargedFireSystem::GetReadyAfterRelease<Shooter>>();
  }

  // ResetState is the entry to the cycle. It stays until the vehicle has a shooter, which
  // GetReadyAfterReset needs.
  void Prepare(ComponentAddedEvent&, WeaponNode& weapon) {
    weapon.Entity->AddComponentIfAbsent<StandbyState>();
    weapon.Entity->AddComponentIfAbsent<ResetState>();
  }

  // A state left behind would stand beside the new ResetState if the weapon got its readiness
  // back.
  void Forget(ComponentRemovedEvent&, WeaponNode& weapon) {
    EntityExtensions::RemoveComponents<TriggerWaitState, TriggerDownState, ReadyToFireState, FiringState, DrainingState,
                                       ResetState, StandbyState, TimestampedValueComponent, TimestampedFlagComponent>(
        *weapon.Entity);
  }

  template <class Shooter>
  void PressTrigger(FrameEvent&, InState<TriggerWaitState>& weapon, Of<Shooter> shooter) {
    if (shooter->PullsTrigger(*weapon.Entity)) Replace<TriggerWaitState, TriggerDownState>(weapon);
  }
  // Letting go here is a release without a shot, so the readiness is kept and not drained. Once
  // the shot is requested, the trigger is not asked again until the weapon has fired.
  template <class Shooter>
  void RequestShot(FrameEvent&, InState<ReadyToFireState>& weapon, Of<Shooter> shooter) {
    if (!shooter->PullsTrigger(*weapon.Entity)) return Release<ReadyToFireState>(weapon, false);
    if (weapon.Readiness->Value < 1) return;
    Replace<ReadyToFireState, TimestampedValueComponent>(weapon, [](auto& shot) { shot.Time = GameTime::Now(); });
  }
  /// A weapon that fires while its trigger is held does not wait for the release. Its next shot waits for the
  /// `ShotCooldown`.
  template <class Shooter>
  void EndFiring(FrameEvent&, InState<FiringState>& weapon, Of<Shooter> shooter) {
    if (FiresWhileHeld(*weapon.Entity) || !shooter->PullsTrigger(*weapon.Entity)) Release<FiringState>(weapon, true);
  }
  // Losing focus counts as letting go, for the player's weapons only. A shot that is already
  // requested is not withdrawn.
  void PauseReady(ApplicationFocusEvent& event, InState<ReadyToFireState>& weapon, Of<TriggerPersonNode>) {
    if (!event.HasFocus) Release<ReadyToFireState>(weapon, false);
  }
  void PauseFiring(ApplicationFocusEvent& event, InState<FiringState>& weapon, Of<TriggerPersonNode>) {
    if (!event.HasFocus) Release<FiringState>(weapon, true);
  }

  template <class Shooter>
  void Charge(FrameEvent& event, ChargingNode& weapon, Of<Shooter>) {
    Mend(*weapon.Readiness, *weapon.Settings);
    // With a ChargeTime of 2 s and frames of 0.05 s, each frame adds 0.025, so charging from 0
    // takes about 40 frames. The last step can pass 1.
    if (weapon.Readiness->Value < 1) weapon.Readiness->Value += event.DeltaTime / weapon.Settings->ChargeTime;
  }
  template <class Shooter>
  void Drain(FrameEvent& event, DrainingNode& weapon, Of<Shooter>) {
    Mend(*weapon.Readiness, *weapon.Settings);
    // The last step can go below 0. Charging then starts from that value.
    weapon.Readiness->Value -= event.DeltaTime / weapon.Settings->DrainTime;
  }
  template <class Shooter>
  void EndDraining(FrameEvent&, InState<DrainingState>& weapon, Of<Shooter>) {
    if (weapon.Readiness->Value <= 0) Replace<DrainingState, ResetState>(weapon);
  }

  // Serves a request whose cooldown is already over. ShootWhenCool tries again in the following
  // frames for the others.
  void ShootAtOnce(ComponentAddedEvent&, RequestNode& weapon) { Shoot(weapon); }
  void ShootWhenCool(FrameEvent&, RequestNode& weapon) { Shoot(weapon); }

  // When the vehicle loses its player or bot, for instance with its ControlEnabledComponent, the
  // weapon waits in ResetState until there is a shooter again.
  template <class State>
  void Reset(ComponentRemovedEvent&, AnyOf<TriggerPersonNode, TriggerBotNode>, Weapon<State> weapon) {
    Replace<State, ResetState>(*weapon);
  }
  void LeaveStandby(ComponentAddedEvent&, AnyOf<TriggerPersonNode, TriggerBotNode>, Weapon<StandbyState> weapon) {
    weapon->Entity->RemoveComponentOf<StandbyState>();
  }
  // Covers the other order than LeaveStandby: the shooter is there first and the weapon comes
  // later.
  template <class Shooter>
  void LeaveStandbyOfNew(ComponentAddedEvent&, InState<StandbyState>& weapon, Of<Shooter>) {
    weapon.Entity->RemoveComponentOf<StandbyState>();
  }

  template <class Shooter>
  void GetReadyAfterReset(FrameEvent&, InState<ResetState>& weapon, Of<Shooter>) {
    Replace<ResetState, ReadyToFireState>(weapon);
  }
  template <class Shooter>
  void GetReadyAfterRelease(FrameEvent&, InState<TimestampedFlagComponent>& weapon, Of<Shooter>) {
    // Without ReadinessSettings, Drain would not match the weapon and its readiness would not
    // fall, so it skips DrainingState.
    const bool hasShot = weapon.Current->Flag && weapon.Entity->HasComponentOf<ReadinessSettings>();
    if (hasShot) return Replace<TimestampedFlagComponent, DrainingState>(weapon);
    Replace<TimestampedFlagComponent, ReadyToFireState>(weapon);
  }

 private:
  // Removes the old state before it adds the new one, so the weapon does not hold both.
  template <class From, class To>
  static void Replace(const Node& weapon, auto fill) {
    weapon.Entity->RemoveComponentOf<From>();
    weapon.Entity->AddComponentOf<To>(fill);
  }
  template <class From, class To>
  static void Replace(const Node& weapon) {
    Replace<From, To>(weapon, [](auto&) {});
  }
  template <class From>
  static void Release(const Node& weapon, bool hasShot) {
    Replace<From, TimestampedFlagComponent>(weapon, [=](auto& released) { released.Flag = hasShot; });
  }

  // Charge and Drain divide by these times, so the lower limit of 0.001 keeps zero out of the
  // division. The wide range of the readiness leaves room for steps past 0 and 1.
  static void Mend(WeaponReadiness& readiness, ReadinessSettings& settings) {
    MendNumber("the weapon's readiness", readiness.Value, -1000, 1000, 0);
    MendNumber("a weapon's ChargeTime", settings.ChargeTime, 0.001f, 3600, 1);
    MendNumber("a weapon's DrainTime", settings.DrainTime, 0.001f, 3600, 1);
  }

  // During the cooldown the request simply stays. Replacing it after the shot keeps ShootWhenCool
  // from firing it again in the next frame.
  void Shoot(RequestNode& weapon) {
    if (weapon.Cooldown->Value > 0) return;
    FireWeapon(*weapon.Entity);
    Replace<TimestampedValueComponent, FiringState>(weapon);
  }
};

}  // namespace

REGISTER(TriggerWaitState);
REGISTER(TriggerDownState);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ShotCooldownSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ChargedFireSystem);

}  // namespace game
