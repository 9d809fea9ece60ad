/*
 * Starts a click when the fire action is triggered and the weapon would not fire. In the early
 * part of the frame, one handler for each kind of trigger works out whether a shot is possible and
 * passes the answer to `ClickUnless`, which compares it with the input. The settings component
 * keeps the latest click in `Last`, so a new click, a shot or the loss of control can fade it out.
 */
#include "audio/weapons/trigger_click.h"

#include "audio/mixing/volume_fades.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_input.h"
#include "framework/system.h"
#include "model/groups.h"

namespace game {

REGISTER(TriggerClickSettings);

namespace {

/// Plays a click when the player pulls the trigger and the weapon cannot fire.
class TriggerClickSystem : public EntityLookup {
 public:
  struct ClickNode : Node {
    Has<TriggerClickSettings> Click;
  };
  struct PlainNode : PlainTriggerNode {
    Has<TriggerClickSettings> Click;
  };
  struct SustainedNode : SustainedTriggerNode {
    Has<TriggerClickSettings> Click;
  };
  struct ChargedNode : Node {
    Has<TriggerClickSettings> Click;
    Has<WeaponCharge> Charge;
    Has<ChargeShotCost> Cost;
  };
  struct ReadinessNode : Node {
    Has<TriggerClickSettings> Click;
    Has<WeaponReadiness> Readiness;
  };
  struct LevelsNode : Node {
    Has<TriggerClickSettings> Click;
    Has<HoldLevels> Hold;
    Has<ShotCooldown> Cooldown;
  };
  struct HeldNode : Node {
    Has<TriggerClickSettings> Click;
    Has<TimedHold> Hold;
  };
  struct OwnNode : Node {
    Has<DriveInputComponent> Driver;

    // Tested inside the handlers and not required by `OwnNode`, so that they still run for a
    // vehicle without control and a press then clicks.
    bool IsDriving() const { return Entity->HasComponentOf<ControlEnabledComponent>(); }
  };
  struct ShotHoldNode : Node {
    Has<TriggerClickSettings> Click;
    Has<ShotHold> Hold;
  };
  // Requiring the control component here makes its removal end this node, which is what triggers
  // `FadeWithControl`.
  struct DrivingNode : OwnNode {
    Has<ControlEnabledComponent> Control;
  };
  using Own = Joined<VehicleGroupComponent, OwnNode>;

  TriggerClickSystem() {
    On<&TriggerClickSystem::ClickWhileCooling>();
    On<&TriggerClickSystem::ClickAboveLimit>();
    On<&TriggerClickSystem::ClickWithoutCharge>();
    On<&TriggerClickSystem::ClickWithoutReadiness>();
    On<&TriggerClickSystem::ClickWithoutLevel>();
    On<&TriggerClickSystem::ClickWithoutHold>();
    On<&TriggerClickSystem::ClickAlways>();
    On<&TriggerClickSystem::FadeForShot>();
    On<&TriggerClickSystem::FadeWithControl>();
  }

  // Runs before the shots of the frame, because afterwards every weapon would seem busy. NaN counts as ready.
  void ClickWhileCooling(EarlyFrameEvent&, PlainNode& weapon, Own vehicle) {
    const bool isReady = !(weapon.Cooldown->Value > 0) && !weapon.Entity->HasComponentOf<FireBlockMarker>();
    ClickUnless(isReady && vehicle->IsDriving(), *weapon.Click);
  }
  void ClickAboveLimit(EarlyFrameEvent&, SustainedNode& weapon, Own vehicle) {
    ClickUnless(weapon.IsReady() && vehicle->IsDriving(), *weapon.Click);
  }
  void ClickWithoutCharge(EarlyFrameEvent&, ChargedNode& weapon, Own vehicle) {
    // A charge equal to the cost is enough: with a cost of 0.5, a charge of 0.5 gives no click and
    // 0.4 gives one.
    ClickUnless(vehicle->IsDriving() && !(weapon.Cost->Cost > weapon.Charge->Value), *weapon.Click);
  }
  void ClickWithoutReadiness(EarlyFrameEvent&, ReadinessNode& weapon, Own vehicle) {
    ClickUnless(vehicle->IsDriving(), *weapon.Click);
  }
  void ClickWithoutLevel(EarlyFrameEvent&, LevelsNode& weapon, Own vehicle) {
    const bool isReady = !(weapon.Cooldown->Value > 0) && !weapon.Entity->HasComponentOf<FireBlocked>();
    ClickUnless(isReady && vehicle->IsDriving(), *weapon.Click);
  }
  void ClickWithoutHold(EarlyFrameEvent&, HeldNode& weapon, Own vehicle) {
    ClickUnless(vehicle->IsDriving(), *weapon.Click);
  }
  // Passing false makes every trigger of the fire action click, whatever the state of the weapon
  // or the vehicle.
  void ClickAlways(EarlyFrameEvent&, ShotHoldNode& weapon, Own) { ClickUnless(false, *weapon.Click); }

  void FadeForShot(FireEvent&, ClickNode& weapon) { FadeOut(*weapon.Click); }
  void FadeWithControl(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, ClickNode>> weapon) {
    FadeOut(*weapon->Click);
  }

 private:
  static inline Injected<IInputService> InputService;

  // `fires` must describe the weapon before this frame's shot, otherwise a press that does fire
  // would click too.
  static void ClickUnless(bool fires, TriggerClickSettings& click) {
    if (InputService->IsActionTriggered(WeaponActions::Fire) && !fires) PlayClick(click);
  }
  static void PlayClick(TriggerClickSettings& click) {
    // The old click must fade before `Last` is overwritten, because afterwards nothing here refers
    // to it.
    FadeOut(click);
    click.Last = Object::Instantiate(click.Prefab);
    click.Last->Play(-1, 1, true);
  }
  // Enables the fade that the prefab carries disabled. `Last` is null until the first click, so a
  // shot before that changes nothing.
  static void FadeOut(const TriggerClickSettings& click) {
    if (click.Last) click.Last->GetComponent<VolumeFadeOut>()->SetEnabled(true);
  }
};

}  // namespace

INSTALL("AudioInstaller.Install", 500, TriggerClickSystem);

}  // namespace game
