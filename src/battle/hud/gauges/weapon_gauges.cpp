#include "battle/hud/gauges/weapon_gauges.h"

#include <algorithm>

#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/messages/name_format.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "framework/system.h"
#include "model/vehicle/weapon_state.h"

namespace game {

REGISTER(GaugeCountdownComponent);

float GaugeCountdownComponent::GaugeValue() const {
  float remaining = std::max(Duration - (GameTime::Now() - Start), 0.0f);
  return Level + 1 - (Duration > 0 ? remaining / Duration : 0);
}

namespace {

// The kind of the player's weapon decides which of these systems controls the weapon gauge. The player can get another
// weapon at any time. If the player pulls the trigger of a weapon that is not ready, the gauge shows a refusal.

using PanelNode = HudNodes::Display;
using OwnVehicleNode = HudNodes::OwnVehicle;

struct ChargeToldMarker : PlainComponent {};  // on a weapon: the news feed has reported that it is charged

/// Shows the charge of weapons that recharge while the trigger is released.
class ChargeGaugeSystem : public EntityLookup {
 public:
  struct ChargeNode : Node {
    Has<WeaponCharge> Charge;
  };
  template <class Rates>
  struct WeaponNode : ChargeNode {
    Has<Rates> Fills;
  };
  using AnyWeaponNode = AnyOf<WeaponNode<ChargeFillRate>, WeaponNode<StreamChargeRates>>;
  struct ChargedNode : OwnVehicleNode {
    Has<ChargeFullMarker> IsFull;
  };
  struct UntoldNode : Node {
    Has<WeaponCharge> Charge;
    Lacks<ChargeToldMarker> IsNews;
  };
  struct TextNode : Node {
    Has<HudChargedText> Text;
    Has<HudMessageSinkComponent> Feed;
  };

  ChargeGaugeSystem() {
    OnArrival<&ChargeGaugeSystem::StartChargeGauge<ChargeFillRate>>(*this);
    OnArrival<&ChargeGaugeSystem::StartChargeGauge<StreamChargeRates>>(*this);
    On<&ChargeGaugeSystem::StartForNewWeapon>();
    On<&ChargeGaugeSystem::ShowCharge>();
    On<&ChargeGaugeSystem::RefuseFire>();
    On<&ChargeGaugeSystem::PostChargedText>();
  }
  template <class Rates>
  void StartChargeGauge(EcsEvent&, OwnVehicleNode&, Each<OfSameVehicle<WeaponNode<Rates>>>, All<PanelNode> panel) {
    panel->Panel->StartSegment(1);
  }
  void StartForNewWeapon(ComponentAddedEvent&, AnyWeaponNode, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    panel->Panel->StartSegment(1);
  }
  void ShowCharge(FrameEvent&, AnyWeaponNode weapon, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    const ChargeNode& charged = weapon;
    panel->Panel->SetSegmentValue(charged.Charge->Value);
  }
  /// Runs after the other handlers of the frame, because they update the trigger's state.
  void RefuseFire(LateFrameEvent&, AnyWeaponNode weapon, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    const bool isHeld = weapon.Entity->HasComponentOf<TriggerFiringState>();
    if (Input->IsActionTriggered(WeaponActions::Fire) && !isHeld) panel->Panel->ShowSegmentState(false);
  }
  void PostChargedText(ComponentAddedEvent&, ChargedNode&, OfSameVehicle<NodeList<UntoldNode>> weapons,
                       All<TextNode> display) {
    if (weapons.empty()) return;
    for (UntoldNode& weapon : weapons) weapon.Entity->AddComponentOf<ChargeToldMarker>();
    display->Feed->Sink->Post(display->Text->Text.Text());
  }

 private:
  static inline Injected<IInputService> Input;
};

/// Shows the state of weapons that charge for each shot, then drain.
class TimedGaugeSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<WeaponReadiness> Readiness;
  };
  struct ChargingNode : WeaponNode {
    Lacks<DrainingState> DoesNotDrain;
    Lacks<GaugeCountdownComponent> IsNotTimed;
  };
  struct DrainingNode : WeaponNode {
    Has<DrainingState> Drains;
  };
  struct FallingNode : DrainingNode {
    Has<GaugeSnapshotComponent> Snapshot;
  };
  struct ResetNode : WeaponNode {
    Has<ResetState> IsReset;
  };
  struct TimedNode : Node {
    Has<GaugeCountdownComponent> Countdown;
  };

  TimedGaugeSystem() {
    On<&TimedGaugeSystem::ResetTimedGauge>();
    OnArrival<&TimedGaugeSystem::StartTimedGauge>(*this);
    On<&TimedGaugeSystem::StartForNewWeapon>();
    On<&TimedGaugeSystem::EndCountdown>();
    On<&TimedGaugeSystem::TakeSnapshot>();
    On<&TimedGaugeSystem::ShowDraining>();
    On<&TimedGaugeSystem::ShowReadiness>();
    On<&TimedGaugeSystem::ShowCountdown>();
  }
  void ResetTimedGauge(ComponentAddedEvent&, ResetNode&, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    panel->Panel->SetSegmentValue(0);
  }
  void StartTimedGauge(EcsEvent&, OwnVehicleNode&, Each<OfSameVehicle<WeaponNode>>, All<PanelNode> panel) {
    panel->Panel->StartSegment(1);
  }
  void StartForNewWeapon(ComponentAddedEvent&, WeaponNode&, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    panel->Panel->StartSegment(1);
  }
  /// Delays the event, so that a weapon that is being deleted never receives it.
  void EndCountdown(ComponentRemovedEvent&, TimedNode& weapon) {
    NewEventOfType<GaugeCountdownOverEvent>().AttachNode(weapon).ScheduleDelayed(0);
  }
  void TakeSnapshot(ComponentAddedEvent&, DrainingNode& weapon, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    panel->Panel->StopSegmentBlink();
    weapon.Entity->RemoveComponentIfPresent<GaugeSnapshotComponent>();
    weapon.Entity->AddComponentOf<GaugeSnapshotComponent>(
        [&](auto& snapshot) { snapshot.Value = panel->Panel->SegmentValue(); });
  }
  void ShowDraining(FrameEvent&, FallingNode& weapon, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    panel->Panel->SetSegmentValue(weapon.Readiness->Value * weapon.Snapshot->Value);
    if (Input->IsActionTriggered(WeaponActions::Fire)) panel->Panel->ShowSegmentState(false);
  }
  void ShowReadiness(FrameEvent&, ChargingNode& weapon, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    if (panel->Panel->SegmentMax() != 1) panel->Panel->StartSegment(1);  // a countdown has two segments
    panel->Panel->SetSegmentValue(weapon.Readiness->Value);
  }
  /// Starts the gauge here, because a vehicle that arrives after the countdown starts the gauge with one segment.
  void ShowCountdown(FrameEvent&, TimedNode& weapon, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    if (panel->Panel->SegmentMax() != 2) panel->Panel->StartSegment(2);
    if (weapon.Countdown->IsOver()) panel->Panel->ShowSegmentState(false);
    panel->Panel->SetSegmentValue(weapon.Countdown->GaugeValue());
  }

 private:
  static inline Injected<IInputService> Input;
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, ChargeGaugeSystem);
INSTALL("HudInstaller.RegisterSystems", 500, TimedGaugeSystem);

}  // namespace game
