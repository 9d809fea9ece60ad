/*
 * Switches a display element between two looks by camera, and changes its text and a second object
 * by the state of the battle. Both settings are independent: camera events swap the two objects,
 * while battle events go through SetMode, which changes the text even if its object is hidden at
 * that moment.
 */
#include "battle/hud/mode_toggle.h"

#include "battle/camera/modes/camera_modes.h"
#include "battle/hud/hud_canvases.h"
#include "battle/world/battle_progress.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "ui/text/localization.h"

namespace game {

// Exactly one of the two objects is active after this. ShowFirst passes false and so activates
// `Second`; ShowSecond passes true and activates `First`.
void HudModeToggle::Switch(bool isFirst) {
  First->SetActive(isFirst);
  Second->SetActive(!isFirst);
}

void HudModeToggle::SetMode(bool on) {
  if (on == Mode) return;
  std::string text = Localization::Get(OverrideKey);
  // Without a text nothing changes, not even `Mode`, so a later call with the same value tries
  // again.
  if (text.empty()) return;
  Mode = on;
  OffObject->SetActive(!on);
  // The argument true includes inactive objects. It is needed because `First` is inactive while
  // the camera flies freely.
  auto link = First->GetComponentInChildren<LinkText>(true);
  // Going back restores the link's own localized text, so the override need not be undone
  // separately.
  link->SetText(on ? text : link->LocalizedText());
}

namespace {

class HudModeToggleSystem : public EntityLookup {
 public:
  struct ToggleNode : Node {
    Has<HudModeToggle> Toggle;
  };
  struct FreeCameraNode : Node {
    Has<FreeModeMarker> IsFree;
  };
  struct BattleNode : Node {
    Has<BattleComponent> Battle;
  };
  struct WaitingNode : BattleNode {
    Has<BattleWaitingComponent> IsWaiting;
  };

  HudModeToggleSystem() {
    OnArrival<&HudModeToggleSystem::ShowForFreeCamera>(*this);
    On<&HudModeToggleSystem::ShowForOtherCameras>();
    On<&HudModeToggleSystem::SetBattleMode>();
    On<&HudModeToggleSystem::AwaitBattle>();
    On<&HudModeToggleSystem::BeginBattleMode>();
  }
  void ShowForFreeCamera(EcsEvent&, FreeCameraNode&, All<ToggleNode> display) { display->Toggle->ShowFirst(); }
  void ShowForOtherCameras(ComponentRemovedEvent&, FreeCameraNode&, All<ToggleNode> display) {
    display->Toggle->ShowSecond();
  }
  // Reads the state from the entity, because neither of these two events says by itself whether
  // the battle is still waiting. Repeated calls are harmless, since SetMode ignores an unchanged
  // value.
  void SetBattleMode(AnyOf<BattleTimeChangedEvent, DisplayReadyEvent>, BattleNode& battle, All<ToggleNode> display) {
    display->Toggle->SetMode(!battle.Entity->HasComponentOf<BattleWaitingComponent>());
  }
  void AwaitBattle(ComponentAddedEvent&, WaitingNode&, All<ToggleNode> display) { display->Toggle->SetMode(false); }
  void BeginBattleMode(ComponentRemovedEvent&, WaitingNode&, All<ToggleNode> display) {
    display->Toggle->SetMode(true);
  }
};

}  // namespace

INSTALL("HudInstaller.RegisterSystems", 500, HudModeToggleSystem);

}  // namespace game
