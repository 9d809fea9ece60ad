/*
 * Drives the gauge segment of the player's vehicle from the charge of a module. Two handlers start
 * the segment, one when the vehicle arrives and one when a module is added later. A frame handler
 * then shows the charge, reacts to the fire action and signals the moment of full charge. All of
 * them give way to another gun that has a gauge of its own.
 */
#include <algorithm>

#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_panel.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/world/objects/deploy_placement.h"
#include "framework/system.h"
#include "model/vehicle/weapon_state.h"

namespace game {
namespace {

using PanelNode = HudNodes::Display;
using OwnVehicleNode = HudNodes::OwnVehicle;

struct ShownChargeComponent : PlainComponent {  // on a module: its charge in the last frame
  float Value = 0;
};

/// Shows the charge of modules that need a minimum charge. If another weapon uses the gauge, it only flashes when the
/// module is ready.
class ChargeReadyGaugeSystem : public EntityLookup {
 public:
  struct ModuleNode : Node {
    Has<WeaponCharge> Charge;
    Has<NeedsCharge> Needs;
  };

  ChargeReadyGaugeSystem() {
    OnArrival<&ChargeReadyGaugeSystem::StartReadyGauge>(*this);
    On<&ChargeReadyGaugeSystem::StartForNewModule>();
    On<&ChargeReadyGaugeSystem::UpdateReadyGauge>();
  }
  void StartReadyGauge(EcsEvent&, OwnVehicleNode&, Each<OfSameVehicle<ModuleNode>> module, All<PanelNode> panel) {
    if (HasGauge(*module)) panel->Panel->StartSegment(1);
  }
  void StartForNewModule(ComponentAddedEvent&, ModuleNode& module, OfSameVehicle<OwnVehicleNode>,
                         All<PanelNode> panel) {
    if (HasGauge(module)) panel->Panel->StartSegment(1);
  }
  void UpdateReadyGauge(FrameEvent&, ModuleNode& module, OfSameVehicle<OwnVehicleNode>, All<PanelNode> panel) {
    BattleHudPanel& display = *panel->Panel;
    const float charge = module.Charge->Value;
    if (HasGauge(module)) {
      const bool isTriggered = Input->IsActionTriggered(WeaponActions::Fire);
      // Returns before the charge is stored. If the module becomes full in such a frame, the ready
      // signal follows in a later frame.
      if (isTriggered && !module.Entity->HasComponentOf<AvailableMarker>()) return display.ShowSegmentState(false);
      // Too little charge also shows the negative state, but the value is still updated
      // afterwards.
      if (isTriggered && module.Needs->Threshold > charge) display.ShowSegmentState(false);
      if (display.SegmentMax() != 1) display.StartSegment(1);  // the panel still shows the previous gun's gauge
      display.SetSegmentValue(charge);
    }
    // Starts at 0, so a module that is already full signals this in its first complete update.
    module.Entity->AddComponentIfAbsent<ShownChargeComponent>();
    const float previous = std::exchange(module.Entity->GetComponentOf<ShownChargeComponent>().Value, charge);
    // Fires only on the step to full charge: 0.98 to 1 signals, 1 to 1 doesn't. It stands outside
    // the check above, so it works even if another gun uses the gauge.
    if (charge >= 1 && previous < 1) display.ShowSegmentState(true);
  }

 private:
  static bool HasGauge(const ModuleNode& module) {
    return !OtherGunHas<MagazineSettings, DrainDuration, WeaponGaugeValue, ChargeFillRate, StreamChargeRates,
                        WeaponReadiness>(module);
  }
  // True if at least one other member of the vehicle's group has at least one of the listed
  // components. The module itself is skipped, because its own settings must not take the gauge
  // away from it.
  template <class... Settings>
  static bool OtherGunHas(const ModuleNode& module) {
    const auto isOther = [&](const Node& gun) { return gun.Entity != module.Entity; };
    return (std::ranges::any_of(GroupNodesOfType<VehicleGroupComponent, NodeWith<Settings>>(*module.Entity), isOther) ||
            ...);
  }

  static inline Injected<IInputService> Input;
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, ChargeReadyGaugeSystem);

}  // namespace game
