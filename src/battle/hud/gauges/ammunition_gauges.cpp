/*
 * Shows the state of the player's weapon on the segment gauge of the battle panel, and the supply
 * on a separate bar. One system each handles magazines, draining weapons and charged weapons, and
 * they all write to the same gauge: StartSegment sets its scale, SetSegmentValue the value on that
 * scale, and ShowSegmentState signals ready or refused. Markers on the weapon tell the frame
 * handlers whether a reload or drain is running. The handlers that draw are limited to the
 * player's own vehicle.
 */
#include "battle/hud/gauges/ammunition_gauges.h"

#include "battle/hud/gauges/weapon_gauges.h"
#include "battle/hud/hud_areas.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/hud_panel.h"
#include "battle/hud/hud_prefabs.h"
#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/objects/deploy_placement.h"
#include "framework/system.h"
#include "model/vehicle/weapon_state.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"

namespace game {

REGISTER(MagazineSettings);
REGISTER(ShellCount);
REGISTER(ShotBlockedMarker);
REGISTER(ReloadStartedEvent);
REGISTER(MagazineFullEvent);
REGISTER(DrainDuration);
REGISTER(DrainStartedEvent);
REGISTER(DrainEndedEvent);
REGISTER(DrainValueEvent);
REGISTER(AmountIncrementEvent);
REGISTER(RatioComponent);
REGISTER(RatioChangedEvent);

namespace {

using Own = OfSameVehicle<HudNodes::OwnVehicle>;
using Display = All<HudNodes::Display>;

// Starts slowly and speeds up. Halfway, with t = 0.5, a start of 2 and a change of 1 give 2.25.
float EaseInQuad(float t, float start, float change) { return change * t * t + start; }

/// Replaces the component with a new one that has the default values.
template <class T>
void Renew(IEntity& entity) {
  entity.RemoveComponentIfPresent<T>();
  entity.AddComponentOf<T>();
}

bool IsShootingAllowed(const Own& vehicle) { return vehicle->Entity->HasComponentOf<ControlEnabledComponent>(); }

bool IsFireTriggered() { return Injected<IInputService>()->IsActionTriggered(WeaponActions::Fire); }

class MagazineGaugeSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<MagazineSettings> Magazine;
  };
  struct LoadedNode : WeaponNode {
    Has<ShellCount> Shells;
  };
  struct CoolingNode : WeaponNode {
    Has<ShotCooldown> Cooldown;
  };
  struct SingleShotNode : CoolingNode {
    Has<ShotCooldownSettings> Pause;
    // Weapons with a shell count are left out, because ShowPause would overwrite their number of
    // shells in each frame.
    Lacks<ShellCount> IsNotCounted;
  };
  // Matches from ReloadStartedEvent until Fill removes the marker. The elapsed time stays on the
  // weapon and is renewed by the next reload.
  struct ReloadingNode : WeaponNode {
    Has<ReloadMarker> IsReloading;
    Has<ReloadElapsed> Elapsed;
  };
  /// A weapon or module that uses the gauge. Each kind has other settings.
  using GaugedNode =
      AnyOf<NodeWith<MagazineSettings>, NodeWith<DrainDuration>, NodeWith<WeaponGaugeValue>, NodeWith<ChargeFillRate>,
            NodeWith<StreamChargeRates>, NodeWith<WeaponReadiness>, NodeWith<NeedsCharge>>;

  MagazineGaugeSystem() {
    On<&MagazineGaugeSystem::StartReload>();
    OnArrival<&MagazineGaugeSystem::SetUpMagazine>(*this);
    On<&MagazineGaugeSystem::SetUpNewMagazine>();
    On<&MagazineGaugeSystem::ShowLateCount>();
    On<&MagazineGaugeSystem::RestoreGauge>();
    On<&MagazineGaugeSystem::Empty>();
    On<&MagazineGaugeSystem::ShowFull>();
    OnLate<&MagazineGaugeSystem::ShowFullAtStart>();
    OnLate<&MagazineGaugeSystem::ShowRest>();
    On<&MagazineGaugeSystem::ShowShot>();
    On<&MagazineGaugeSystem::RefuseFire>();
    On<&MagazineGaugeSystem::ShowPause>();
    On<&MagazineGaugeSystem::ShowReload>();
  }

  // Also runs for the weapons of other vehicles; ShowReload picks out the player's own.
  void StartReload(ReloadStartedEvent&, WeaponNode& weapon) {
    weapon.Entity->AddComponentIfAbsent<ReloadMarker>();
    Renew<ReloadCounter>(*weapon.Entity);
    Renew<ReloadElapsed>(*weapon.Entity);
  }
  void SetUpMagazine(EcsEvent&, HudNodes::OwnVehicle&, Each<OfSameVehicle<WeaponNode>> weapon, Display display) {
    display->Panel->StartSegment(static_cast<float>(weapon->Magazine->Capacity));
  }
  void SetUpNewMagazine(ComponentAddedEvent&, WeaponNode& weapon, Own vehicle, Display display) {
    display->Panel->StartSegment(static_cast<float>(weapon.Magazine->Capacity));
    // Before the player has control, only the scale is set. ShowFullAtStart adds the shells later.
    if (!IsShootingAllowed(vehicle)) return;
    const float shells = ShellsIn(weapon);
    // With 3 of 5 shells, the gauge shows 3 without a signal. A full magazine goes through Fill,
    // which also ends a reload that is still marked.
    shells < static_cast<float>(weapon.Magazine->Capacity) ? display->Panel->SetSegmentValue(shells)
                                                           : Fill(weapon, *display->Panel);
  }
  /// The number of shells can arrive after the magazine.
  void ShowLateCount(ComponentAddedEvent&, LoadedNode& weapon, Own vehicle, Display display) {
    if (IsShootingAllowed(vehicle)) display->Panel->SetSegmentValue(ShellsIn(weapon));
  }
  /// Shows the vehicle's magazine again, unless another countdown has already started. A gun without a magazine is
  /// loaded, or updates the gauge in each frame.
  void RestoreGauge(GaugeCountdownOverEvent&, Node& weapon, Own, OfSameVehicle<NodeList<WeaponNode>> magazines,
                    Display display) {
    if (GroupNodesOfType<VehicleGroupComponent, NodeWith<GaugeCountdownComponent>>(*weapon.Entity).First()) return;
    // The scale comes first, because the value counts in its units: shells for a magazine, or 1
    // for a full gauge without one.
    display->Panel->StartSegment(magazines.empty() ? 1 : static_cast<float>(magazines[0].Magazine->Capacity));
    display->Panel->SetSegmentValue(magazines.empty() ? 1 : ShellsIn(magazines[0]));
  }
  /// Empties the gauge after the removal of a weapon. If the vehicle already has a new magazine, shows its shells:
  /// without a reload or a shot, no other handler would.
  void Empty(ComponentRemovedEvent&, GaugedNode gone, Own, OfSameVehicle<NodeList<WeaponNode>> magazines,
             Display display) {
    for (const WeaponNode& left : magazines) {
      // The weapon that is being removed can still be in the list and must not count as the one
      // that is left.
      if (left.Entity == gone.Entity) continue;
      display->Panel->StartSegment(static_cast<float>(left.Magazine->Capacity));
      return display->Panel->SetSegmentValue(ShellsIn(left));
    }
    display->Panel->SetSegmentValue(0);
  }
  void ShowFull(MagazineFullEvent&, WeaponNode& weapon, Own, Display display) { Fill(weapon, *display->Panel); }
  /// Shows the shells when the player gets control. Some can already be missing.
  void ShowFullAtStart(ComponentAddedEvent&, HudNodes::DrivingVehicle&, Each<OfSameVehicle<WeaponNode>> weapon,
                       Display display) {
    // Signals ready only for a full magazine. With 2 of 5 shells, the gauge shows 2 and nothing
    // else.
    const float shells = ShellsIn(*weapon);
    display->Panel->SetSegmentValue(shells);
    if (shells >= static_cast<float>(weapon->Magazine->Capacity)) display->Panel->ShowSegmentState(true);
  }
  void ShowRest(DisplayReadyEvent&, HudNodes::DrivingVehicle&, Each<OfSameVehicle<WeaponNode>> weapon,
                Display display) {
    display->Panel->SetSegmentValue(ShellsIn(*weapon));
  }
  void ShowShot(FireEvent&, LoadedNode& weapon, Own, Display display) {
    // The count still includes the shell that is being fired, so at a count of 4 the gauge shows
    // 3.
    display->Panel->SetSegmentValue(static_cast<float>(weapon.Shells->Count - 1));
  }
  /// Runs before the weapon's own handlers, so that the key press that fires is not shown as refused.
  void RefuseFire(EarlyFrameEvent&, CoolingNode& weapon, Own vehicle, Display display) {
    // A shot is refused during the pause, while the weapon is blocked, or while the player has no
    // control of the vehicle.
    const bool canFire = weapon.Cooldown->Value <= 0 && !weapon.Entity->HasComponentOf<ShotBlockedMarker>() &&
                         IsShootingAllowed(vehicle);
    if (!canFire && IsFireTriggered()) display->Panel->ShowSegmentState(false);
  }
  /// For weapons that do not count their shells: the gauge shows the pause between two shots.
  void ShowPause(FrameEvent&, SingleShotNode& weapon, OfSameVehicle<HudNodes::DrivingVehicle>, Display display) {
    const float pause = weapon.Pause->Seconds;
    // With a pause of 2 seconds and 0.5 seconds left, the share is 0.75. The clamp keeps the gauge
    // at zero if the cooldown is longer than the normal pause, and a weapon without a pause counts
    // as loaded instead of dividing by zero.
    const float share = pause > 0 ? Mathf::Clamp01(1 - weapon.Cooldown->Value / pause) : 1;
    display->Panel->SetSegmentValue(static_cast<float>(weapon.Magazine->Capacity) * share);
  }
  void ShowReload(FrameEvent& frame, ReloadingNode& weapon, Own, Display display) {
    const auto capacity = static_cast<float>(weapon.Magazine->Capacity);
    const float reloadTime = weapon.Magazine->ReloadTime;
    // A capacity of 4 and a reload time of 8 seconds make 2 seconds per shell. After 5 seconds
    // this gives 2.5 shells.
    const float shells = capacity > 0 && reloadTime > 0 ? weapon.Elapsed->Seconds / (reloadTime / capacity) : 0;
    const float whole = std::trunc(shells);
    // The easing starts anew for each shell: 2.5 shells are drawn as 2 + 0.5 * 0.5 = 2.25, so each
    // segment fills slowly at first and then snaps full.
    display->Panel->SetSegmentValue(EaseInQuad(shells - whole, whole, 1));
    // Added after drawing, so that the first frame of a reload shows an empty gauge. Running out
    // of time does not end the reload; MagazineFullEvent does.
    weapon.Elapsed->Seconds += frame.DeltaTime;
  }

 private:
  // A magazine whose shells are not counted, or whose count has not arrived yet, is taken as full.
  static float ShellsIn(const WeaponNode& weapon) {
    const auto* shells = weapon.Entity->TryGetComponentOf<ShellCount>();
    return static_cast<float>(shells ? shells->Count : weapon.Magazine->Capacity);
  }
  static void Fill(const WeaponNode& weapon, BattleHudPanel& panel) {
    panel.SetSegmentValue(static_cast<float>(weapon.Magazine->Capacity));
    // Without this, ShowReload would overwrite the full gauge in the next frame.
    weapon.Entity->RemoveComponentIfPresent<ReloadMarker>();
    panel.ShowSegmentState(true);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, MagazineGaugeSystem);

/// Shows the supply bar. If there are several ratios, it shows the largest.
class RatioSliderSystem : public EntityLookup {
 public:
  using RatioNode = NodeWith<RatioComponent>;
  using Ratios = All<NodeList<RatioNode>>;
  using View = All<NodeWith<RatioSliderView>>;

  RatioSliderSystem() {
    On<&RatioSliderSystem::SetRatio>();
    On<&RatioSliderSystem::HideRatio>();
  }

  // The ready event covers ratios that were there before the display. Each change looks at all
  // ratios again, because the largest can now be another one.
  void SetRatio(AnyOf<ComponentAddedEvent, DisplayReadyEvent, RatioChangedEvent>, RatioNode&, Ratios all, View view) {
    Show(all, nullptr, *view->Its->Bar);
  }
  void HideRatio(ComponentRemovedEvent&, RatioNode& gone, Ratios all, View view) {
    Show(all, gone.Entity, *view->Its->Bar);
  }

 private:
  // The entity in `gone` is skipped, because it can still be in the list while its removal is
  // handled. Null skips none.
  static void Show(const NodeList<RatioNode>& all, const IEntity* gone, Slider& bar) {
    std::optional<float> longest;
    for (const RatioNode& ratio : all) {
      if (ratio.Entity == gone) continue;
      // Values of 30 out of 60 and 20 out of 80 give 0.5 and 0.25, so the bar shows 0.5. A ratio
      // whose full amount is zero counts as empty but still keeps the bar visible.
      longest = std::max(longest.value_or(0), ratio.Its->Full != 0 ? ratio.Its->Value / ratio.Its->Full : 0);
    }
    // No ratio at all hides the bar, which is different from a ratio of zero.
    bar.GetGameObject()->SetActive(longest.has_value());
    if (longest) bar.SetValue(*longest);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, RatioSliderSystem);

// Shows weapons that drain over a set time. The gauge runs from 1 down to 0, either by the time
// since DrainStartedEvent or by values that arrive with DrainValueEvent.
class DrainGaugeSystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<DrainDuration> Duration;
  };
  struct DrainingNode : WeaponNode {
    Has<DrainActiveMarker> IsDraining;
    Has<DrainElapsed> Elapsed;
  };

  DrainGaugeSystem() {
    On<&DrainGaugeSystem::StartDrain>();
    On<&DrainGaugeSystem::SetUpDrain>();
    On<&DrainGaugeSystem::SetUpDisplay>();
    On<&DrainGaugeSystem::SetUpNewDrain>();
    On<&DrainGaugeSystem::EndDrain>();
    On<&DrainGaugeSystem::ShowDrainValue>();
    On<&DrainGaugeSystem::ShowDrain>();
  }

  void StartDrain(DrainStartedEvent&, WeaponNode& weapon) {
    weapon.Entity->AddComponentIfAbsent<DrainActiveMarker>();
    // A second start during a drain begins the time again.
    Renew<DrainElapsed>(*weapon.Entity);
  }
  void SetUpDrain(ComponentAddedEvent&, HudNodes::OwnVehicle&, Each<OfSameVehicle<WeaponNode>> weapon,
                  Display display) {
    Reset(*weapon, *display->Panel);
  }
  // Sets only the scale and leaves the marker, so that a drain that is already running goes on in
  // the new display.
  void SetUpDisplay(DisplayReadyEvent&, HudNodes::OwnVehicle&, Each<OfSameVehicle<WeaponNode>>, Display display) {
    display->Panel->StartSegment(1);
  }
  void SetUpNewDrain(ComponentAddedEvent&, WeaponNode& weapon, Own, Display display) { Reset(weapon, *display->Panel); }
  void EndDrain(DrainEndedEvent&, WeaponNode& weapon, Own, Display display) { Reset(weapon, *display->Panel); }
  void ShowDrainValue(DrainValueEvent& event, WeaponNode&, Own, Display display) {
    BattleHudPanel& panel = *display->Panel;
    const float before = panel.SegmentValue();
    panel.SetSegmentValue(event.Value);
    // Signals ready only at the moment the gauge becomes full: going from 0.9 to 1 does, a
    // repeated 1 does not. The value is read back from the panel, so the comparison uses what the
    // gauge really holds.
    if (panel.SegmentValue() == panel.SegmentMax() && before < panel.SegmentMax()) panel.ShowSegmentState(true);
  }
  void ShowDrain(FrameEvent& frame, DrainingNode& weapon, Own, Display display) {
    const float duration = weapon.Duration->Seconds;
    // With a duration of 4 seconds, the gauge is at 0.75 after 2 seconds and at 0 after 4. A
    // duration of zero shows an empty gauge at once.
    display->Panel->SetSegmentValue(duration > 0 ? EaseInQuad(weapon.Elapsed->Seconds / duration, 1, -1) : 0);
    weapon.Elapsed->Seconds += frame.DeltaTime;
  }

 private:
  static void Reset(const WeaponNode& weapon, BattleHudPanel& panel) {
    panel.StartSegment(1);
    // Stops ShowDrain, which would otherwise go on lowering the gauge that was just set up again.
    weapon.Entity->RemoveComponentIfPresent<DrainActiveMarker>();
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, DrainGaugeSystem);

// Shows the charge of a weapon that needs a certain amount for a shot. WeaponReadyMarker remembers
// that the ready signal was already given, so it comes once for each time the weapon becomes ready
// and not in each frame.
class WeaponReadySystem : public EntityLookup {
 public:
  struct WeaponNode : Node {
    Has<WeaponGaugeValue> Required;
    Has<WeaponGaugeLimit> Charge;
    Has<ShotCooldown> ChargeBlock;
  };

  WeaponReadySystem() {
    OnArrival<&WeaponReadySystem::SetUpCharge>(*this);
    On<&WeaponReadySystem::SetUpNewCharge>();
    On<&WeaponReadySystem::UpdateCharge>();
  }

  void SetUpCharge(EcsEvent&, HudNodes::OwnVehicle&, Each<OfSameVehicle<WeaponNode>>, Display display) {
    display->Panel->StartSegment(1);
  }
  void SetUpNewCharge(ComponentAddedEvent&, WeaponNode&, Own, Display display) { display->Panel->StartSegment(1); }
  void UpdateCharge(EarlyFrameEvent&, WeaponNode& weapon, Own vehicle, Display display) {
    const bool isReady =
        weapon.Required->Value <= weapon.Charge->Value && weapon.ChargeBlock->Value <= 0 && IsShootingAllowed(vehicle);
    if (!isReady) {
      // Losing any of the three conditions takes the marker away, so a cooldown after a shot is
      // enough to bring the ready signal again later.
      weapon.Entity->RemoveComponentIfPresent<WeaponReadyMarker>();
      if (IsFireTriggered()) display->Panel->ShowSegmentState(false);
    } else if (!weapon.Entity->HasComponentOf<WeaponReadyMarker>()) {
      weapon.Entity->AddComponentOf<WeaponReadyMarker>();
      display->Panel->ShowSegmentState(true);
    }
    // The charge is shown as it is, on the scale of 1 that the set-up handlers have chosen,
    // whether the weapon is ready or not.
    display->Panel->SetSegmentValue(weapon.Charge->Value);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, WeaponReadySystem);

class ShotAccumulatorSystem : public EntityLookup {
 public:
  ShotAccumulatorSystem() { On<&ShotAccumulatorSystem::Accumulate>(); }

  // Sums the increments on the weapon: 10 and then 15 raise the total by 25. The component is
  // created by the first increment, and the gauge pulses for each one.
  void Accumulate(AmountIncrementEvent& increment, NodeWith<WeaponKindComponent>& weapon, Own, Display display) {
    weapon.Entity->AddComponentIfAbsent<AccumulatedAmount>();
    weapon.Entity->GetComponentOf<AccumulatedAmount>().Value += increment.Value;
    display->Panel->PulseSegment(true);
  }
};
INSTALL("HudInstaller.RegisterSystems", 500, ShotAccumulatorSystem);

void BuildRatioSlider(GameObject& screen) {
  Ui::Child(screen, "Ratio", [](GameObject& object) {
    HudAreas().Supply.Place(object);
    auto bar = object.AddComponent<RatioSliderView>()->Bar = FillBar::AddSlider(object, "Bar");
    GameObject& shown = *bar->GetGameObject();
    // Only the bar is hidden, not the object around it. That object holds the view and has the
    // entity, so RatioSliderSystem can still find it and show the bar when the first ratio
    // arrives.
    shown.SetActive(false);
    Ui::Place(shown, {0.5f, 0}, {0, 4}, {244, 8});
    const Ref<Text> caption = Ui::Note(shown, "Caption", "hudSupply");
    caption->SetColor(UiSurface::Text);
    HudPrefabs::Place(*caption->GetGameObject(), {0, 1}, {0, 20}, {244, 18});
    Ui::OwnEntity(object);
  });
}
// The constant itself is not read here; its initializer registers the builder with the battle
// screen.
const bool isPart = HudCanvases::OnScreen(&BuildRatioSlider, 55);

}  // namespace
}  // namespace game
