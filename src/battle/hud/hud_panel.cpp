/*
 * Turns changes of the player's vehicle and of the battle into what the battle display shows. The
 * handlers of the systems at the end call the panel, which passes values on to pairs of gauges,
 * sorts status texts by priority and starts its fades through animator triggers. The ends of those
 * fades call `BeginStatus` and `ResetStatus`, so the status line is active only between them. The
 * lock of the `HudLayoutSwitch` on the same object is shared state: it tells `StartSegment` to
 * keep the segment gauges hidden.
 */
#include "battle/hud/hud_panel.h"

#include "battle/hud/battle_status.h"
#include "battle/hud/hud_canvases.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/layout_switch.h"
#include "battle/hud/timers/timer_view.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/battle_presence.h"
#include "platform/animation/animator.h"
#include "platform/graphics/camera.h"
#include "platform/machine/input.h"
#include "platform/ui/canvas.h"
#include "ui/animation/clips.h"
#include "ui/building/component_util.h"

namespace game {

REGISTER(VehicleIconsComponent);

// The gauge and its mirror are separate objects that hold their own values, so a setter has to
// write to both. Otherwise the two would show different numbers.
void BattleHudPanel::SetMainValue(float value) {
  MainGauge->SetValue(value);
  MainGaugeMirror->SetValue(value);
}
void BattleHudPanel::SetMainMax(float value) {
  MainGauge->SetMax(value);
  MainGaugeMirror->SetMax(value);
}
void BattleHudPanel::SetSegmentValue(float value) {
  SegmentGauge->SetValue(value);
  SegmentGaugeMirror->SetValue(value);
}
void BattleHudPanel::SetSegmentMax(float value) {
  SegmentGauge->SetMax(value);
  SegmentGaugeMirror->SetMax(value);
}
void BattleHudPanel::SetSegmentSize(float value) {
  SegmentGauge->SetSegmentSize(value);
  SegmentGaugeMirror->SetSegmentSize(value);
}
void BattleHudPanel::SetSegmentGaugesActive(bool on) {
  SegmentGauge->GetGameObject()->SetActive(on);
  SegmentGaugeMirror->GetGameObject()->SetActive(on);
}
void BattleHudPanel::StartSegment(float max) {
  // The layout is locked while the vehicle is destroyed. If such a vehicle gets a weapon, the gauge stays hidden.
  SetSegmentGaugesActive(!GetComponent<HudLayoutSwitch>()->Locked);
  SetSegmentMax(max);
  SetSegmentSize(1);
  SetSegmentValue(0);
}
void BattleHudPanel::ShowSegmentState(bool isReady) {
  HudGauge::ShowState(*SegmentGauge, isReady);
  HudGauge::ShowState(*SegmentGaugeMirror, isReady);
}
void BattleHudPanel::PulseSegment(bool isReady) {
  HudGauge::Pulse(*SegmentGauge, isReady);
  HudGauge::Pulse(*SegmentGaugeMirror, isReady);
}
void BattleHudPanel::StopSegmentBlink() {
  SegmentGauge->StopBlink();
  SegmentGaugeMirror->StopBlink();
}

// Does not look at the lock of the layout, unlike `StartSegment`. A caller that shows the gauges
// has to check first that the vehicle is not destroyed, as `ShowPanelAndMark` does.
void BattleHudPanel::SetGaugesActive(bool on) {
  MainGauge->GetGameObject()->SetActive(on);
  MainGaugeMirror->GetGameObject()->SetActive(on);
  SetSegmentGaugesActive(on);
  ExtraObject->SetActive(on);
}
void BattleHudPanel::HideGauges() {
  SetGaugesActive(false);
  GetComponent<HudLayoutSwitch>()->Lock();
}
void BattleHudPanel::ShowGauges() {
  SetGaugesActive(true);
  GetComponent<HudLayoutSwitch>()->Unlock();
}

void BattleHudPanel::PlaceStatus(float height) {
  StatusLabel->GetComponent<RectTransform>()->SetAnchoredPosition({0, height});
}

// A new text replaces the one with the same priority. With texts at 0 and 5, a new text for 0 is
// stored, but the one for 5 stays visible. Before `BeginStatus`, texts are only collected.
void BattleHudPanel::PostStatus(std::string_view text, int priority) {
  Statuses[priority] = text;
  if (StatusActive) ShowTopStatus();
}

// The map is sorted by priority, so its last entry is the one to show. If the map is empty, the
// label keeps its old text.
void BattleHudPanel::ShowTopStatus() {
  if (!Statuses.empty()) StatusLabel->SetText(Statuses.rbegin()->second);
}

// `Shown` becomes true only here, at the end of the fade. If the player presses the keys during
// the fade, `Update` therefore calls `Show` again and not `Hide`.
void BattleHudPanel::BeginStatus() {
  Shown = true;
  StatusActive = true;
  ShowTopStatus();
  InvokeAfter(1, &BattleHudPanel::RevealStatusObject);
}

// Without the cancellation, a panel that is hidden less than a second after `BeginStatus` would
// still get its `RevealStatusObject` call, and the object would be active in a hidden panel.
void BattleHudPanel::ResetStatus() {
  CancelInvoke();
  Statuses.clear();
  StatusActive = false;
  StatusObject->SetActive(false);
}

// The prefab chooses a canvas that is drawn by a camera, but the camera itself is set only here.
// An object named `CameraName` with a `Camera` has to exist by then.
void BattleHudPanel::Show() {
  auto camera = GameObject::Find(CameraName)->GetComponent<Camera>();
  auto canvas = GetComponent<Canvas>();
  canvas->WorldCamera = camera;
  canvas->PlaneDistance = 10;
  GetComponent<Animator>()->SetTrigger(ShowTrigger);
}

// `Shown` changes at once, but the texts remain until the closing clip ends and calls
// `ResetStatus`. This way the line does not go blank while it is still visible.
void BattleHudPanel::Hide() {
  GetComponent<Animator>()->SetTrigger(HideTrigger);
  Shown = false;
}

// `GetKeyDown` is true only in the frame in which Slash goes down, so the display switches once
// per press, however long the keys are held.
void BattleHudPanel::Update() {
  bool isAltHeld = Input::GetKey(KeyCode::RightAlt) || Input::GetKey(KeyCode::LeftAlt);
  if (!isAltHeld || !Input::GetKeyDown(KeyCode::Slash)) return;
  if (Shown)
    Hide();
  else
    Show();
}

namespace {

using PanelNode = HudNodes::Display;
using OwnVehicleNode = HudNodes::OwnVehicle;

/// Updates the battle display when the player's vehicle or the battle changes.
class BattleHudPanelSystem : public EntityLookup {
 public:
  struct DestroyedNode : OwnVehicleNode {
    Has<DestroyedComponent> Destroyed;
  };
  using DrivingNode = HudNodes::DrivingVehicle;
  struct HealthNode : OwnVehicleNode {
    Has<HealthRangeComponent> Range;
    Has<HealthComponent> Health;
  };
  struct IconsNode : OwnVehicleNode {
    Has<VehicleIconsComponent> Icons;
  };
  struct DestroyedStatusNode : Node {
    Has<HudDestroyedStatus> Status;
  };
  struct BattleTimeNode : Node {
    Has<BattleTimeComponent> Times;
  };
  struct TimersNode : Node {
    Has<HudBattleTimers> Timers;
  };
  using StartedNode = NodeWith<BattleStartedComponent>;
  using OutcomeNode = NodeWith<OutcomeRecord>;

  BattleHudPanelSystem() {
    OnArrival<&BattleHudPanelSystem::LockLayout>(*this);
    On<&BattleHudPanelSystem::UnlockLayout>();
    OnArrival<&BattleHudPanelSystem::ChooseInitialLayout>(*this);
    OnArrival<&BattleHudPanelSystem::ResetGauges>(*this);
    OnArrival<&BattleHudPanelSystem::SetMainRange>(*this);
    On<&BattleHudPanelSystem::UpdateMainRange>();
    On<&BattleHudPanelSystem::RestoreMainValue>();
    OnArrival<&BattleHudPanelSystem::ShowPanelForBattle>(*this);
    OnArrival<&BattleHudPanelSystem::ShowPanelForOutcome>(*this);
    OnArrival<&BattleHudPanelSystem::ShowPanelAndMark>(*this);
    OnArrival<&BattleHudPanelSystem::SetIcons>(*this);
    OnArrival<&BattleHudPanelSystem::PlaceStatusLower>(*this);
    On<&BattleHudPanelSystem::PlaceStatusUpper>();
    OnArrival<&BattleHudPanelSystem::RaiseStatus>(*this);
    On<&BattleHudPanelSystem::UpdateBattleTimers>();
    On<&BattleHudPanelSystem::LinkChildren>();
  }

  // The text has priority 0, so a status with a higher number covers it. It is stored even while
  // the status line is inactive, and `BeginStatus` shows it later.
  void LockLayout(EcsEvent&, DestroyedNode&, All<PanelNode> panel, All<DestroyedStatusNode> status) {
    panel->Panel->HideGauges();
    panel->Panel->PostStatus(status->Status->Text.Text(), 0);
  }
  void UnlockLayout(ComponentRemovedEvent&, DestroyedNode&, All<PanelNode> panel) { panel->Panel->ShowGauges(); }
  void ResetGauges(EcsEvent&, DestroyedNode&, All<PanelNode> panel) {
    panel->Panel->SetMainValue(0);
    panel->Panel->MainGauge->Refresh();  // otherwise the gauge would show the old health when the player returns
    panel->Panel->MainGaugeMirror->Refresh();
    panel->Panel->SetSegmentValue(0);
  }

  void ChooseInitialLayout(EcsEvent&, OwnVehicleNode& vehicle, All<PanelNode> panel) {
    Ref<HudLayoutSwitch> layouts = panel->Panel->GetComponent<HudLayoutSwitch>();
    layouts->ChooseInitialLayout(vehicle.Entity->Id());
    layouts->SetEnabled(true);
  }
  // A destroyed vehicle gets the panel too, but its gauges stay as `LockLayout` left them. The
  // check is needed because `SetGaugesActive` ignores the lock.
  void ShowPanelAndMark(EcsEvent&, OwnVehicleNode& vehicle, All<PanelNode> panel, All<Optional<OutcomeNode>> outcome) {
    if (!outcome) panel->Panel->Show();  // the outcome is shown without the panel
    panel->Panel->SetSegmentValue(0);
    if (!vehicle.Entity->HasComponentOf<DestroyedComponent>()) {
      panel->Panel->SetGaugesActive(true);
      panel->Panel->MainGauge->Refresh();  // the gauges were hidden when they got the health, and did not animate it
      panel->Panel->MainGaugeMirror->Refresh();
    }
    vehicle.Entity->AddComponentIfAbsent<HudShownMarker>();
  }
  void SetIcons(EcsEvent&, IconsNode& vehicle, All<PanelNode> panel) {
    panel->Panel->SetMainIcon(vehicle.Icons->Vehicle);
    panel->Panel->SetSegmentIcon(vehicle.Icons->Weapon);
  }
  void SetMainRange(EcsEvent&, HealthNode& vehicle, All<PanelNode> panel) { ShowHealth(vehicle, *panel); }
  void UpdateMainRange(HealthChangedEvent&, HealthNode& vehicle, All<PanelNode> panel) { ShowHealth(vehicle, *panel); }
  // Brings back the value after `ResetGauges` has set it to 0. The maximum was not reset, so it
  // needs no update. The node does not demand health, hence the test for null.
  void RestoreMainValue(ComponentAddedEvent&, DrivingNode& vehicle, All<PanelNode> panel) {
    if (auto* health = vehicle.Entity->TryGetComponentOf<HealthComponent>()) panel->Panel->SetMainValue(health->Value);
  }

  void ShowPanelForBattle(EcsEvent&, StartedNode&, All<PanelNode> panel) { panel->Panel->Show(); }
  void ShowPanelForOutcome(EcsEvent&, OutcomeNode&, All<PanelNode> panel) { panel->Panel->Show(); }
  // As long as there is an outcome, the line is at -51.5 instead of -12, which is 39.5 units
  // lower. The removal of the outcome moves it back up.
  void PlaceStatusLower(EcsEvent&, OutcomeNode&, All<PanelNode> panel) { panel->Panel->PlaceStatusLower(); }
  void PlaceStatusUpper(ComponentRemovedEvent&, OutcomeNode&, All<PanelNode> panel) {
    panel->Panel->PlaceStatusUpper();
  }
  void RaiseStatus(EcsEvent&, StartedNode&, All<PanelNode> panel) { panel->Panel->PlaceStatusUpper(); }

  // Before the start, both clocks show the plain durations. While the battle waits, the start time
  // is in the future: with `Time` 130 and a current time of 100, 30 seconds remain to the start.
  // In a running battle, `Left` 600, `Time` 100 and a current time of 160 leave 540 seconds.
  void UpdateBattleTimers(FrameEvent&, BattleTimeNode& battle, All<TimersNode> display) {
    float left = battle.Times->Left, toStart = battle.Times->ToStart;
    const bool isWaiting = battle.Entity->HasComponentOf<BattleWaitingComponent>();
    if (auto* started = battle.Entity->TryGetComponentOf<BattleStartedComponent>()) {
      auto* presence = IBattlePresence::Current();
      if (isWaiting) {
        toStart = started->Time - GameTime::Now();
        if (presence) presence->ShowLateEnd(toStart);
      } else {
        left -= GameTime::Now() - started->Time;
        if (presence) presence->ShowEndIn(left);
      }
    }
    // Rounds up, as the countdowns next to the clock do.
    const auto begun = [](float seconds) { return std::ceil(std::max(seconds, 0.0f) - 0.001f); };
    // For example, 59.2 becomes 60, but 59.0005 becomes 59, because the subtracted 0.001 absorbs
    // small rounding errors. A time that has run out gives 0, not a negative number.
    display->Timers->Left->SetSeconds(begun(left));
    display->Timers->ToStart->SetSeconds(begun(toStart));
    display->Timers->ToStart->GetGameObject()->SetActive(isWaiting);
    display->Timers->Left->GetGameObject()->SetActive(!isWaiting);
  }

  /// Gives all entities below the panel a link to the panel.
  void LinkChildren(ComponentAddedEvent&, PanelNode& panel) {
    auto root = panel.Panel->GetComponent<EntityBehaviour>();
    // The argument includes inactive children, such as gauges that are hidden because there is no
    // vehicle. The result also contains the panel itself, which must not link to itself.
    for (auto& child : panel.Panel->GetComponentsInChildren<EntityBehaviour>(true)) {
      if (child == root) continue;
      auto link = ComponentUtil::GetOrAddOn<HudParentLink>(child);
      link->Root = root;
      // An entity that is created later gets the link, because the link is now a component of its object.
      if (!child->Entity || !child->Entity->IsAlive()) continue;
      child->Entity->RemoveComponentIfPresent<HudParentLink>();
      child->Entity->AddComponent(link);
    }
  }

 private:
  // The maximum comes first, so that the new value is not measured against the old range. If
  // health goes from 100 of 100 to 150 of 200, the other order would briefly set 150 of 100.
  static void ShowHealth(HealthNode& vehicle, PanelNode& panel) {
    panel.Panel->SetMainMax(vehicle.Range->Value);
    panel.Panel->SetMainValue(vehicle.Health->Value);
  }
};

class GaugeHideSystem : public EntityLookup {
 public:
  GaugeHideSystem() { OnLate<&GaugeHideSystem::HideGauge>(); }  // late, because the removal of a wreck shows the gauges
  // Calls `SetGaugesActive` and not `HideGauges`, because the latter would lock the layout, and
  // `StartSegment` would then keep the gauge of the next vehicle hidden.
  void HideGauge(ComponentRemovedEvent&, OwnVehicleNode&, All<PanelNode> panel) {
    panel->Panel->SetGaugesActive(false);  // without a vehicle, for example as a spectator, there is nothing to show
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, BattleHudPanelSystem);
INSTALL("HudInstaller.RegisterSystems", 500, GaugeHideSystem);

}  // namespace game
