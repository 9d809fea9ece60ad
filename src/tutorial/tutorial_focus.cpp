/*
 * Brings chosen menu objects in front of the tutorial overlay by changing their z, and freezes the
 * upgrade window while it is locked. Raising and locking store their targets in a catcher
 * component on the overlay's exempt button and listen for clicks beside them. Such a click lowers
 * or unlocks the targets again and removes the listener. The overlay must exist before any of
 * these calls, because the catcher lives on it.
 */
#include "tutorial/tutorial_focus.h"

#include "menus/items/item_model_provider.h"
#include "menus/upgrades/window/upgrade_cost_panel.h"
#include "menus/upgrades/window/upgrade_window.h"
#include "menus/upgrades/window/window_triple.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "ui/building/component_util.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

namespace {

/// Stores the raised objects and the locked window. Restores them after a click next to the raised objects.
class FocusCatcher : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::vector<Ref<GameObject>> Raised;
  Ref<UpgradeDetailsPanel> LockedPanel;

  // Creates the catcher on first use and returns the same one afterwards, so that lowering finds
  // what raising stored.
  static Ref<FocusCatcher> Get() {
    return ComponentUtil::GetOrAdd<FocusCatcher>(TutorialOverlay::Instance()->ExemptButton);
  }
  static EngineEvent<>& Clicks() { return TutorialOverlay::Instance()->ClickedBeside; }
  /// Also hides the blocker, which would catch the player's next clicks.
  void OnCatcherLower() {
    TutorialFocus::LowerAll();
    TutorialOverlay::Instance()->Blocker->SetActive(false);
  }
  // The event carries no argument, so the panel comes from `LockedPanel`, which holds just the
  // latest one locked.
  void OnCatcherUnlock() { TutorialFocus::UnlockPanel(LockedPanel); }
};

void SetOverlayDepths(float blocker, float catcher) {
  TutorialFocus::SetDepth(TutorialOverlay::Instance()->Blocker, blocker);
  TutorialFocus::SetDepth(TutorialOverlay::Instance()->ExemptButton, catcher);
}

}  // namespace

// Returns null if the step names no item, or if the item found is not an upgradable one.
UpgradableItem TutorialFocus::FindItemForStep(const TutorialStepData& step) {
  const auto* about = step.Entity->TryGetComponentOf<StepItemComponent>();
  if (!about) return nullptr;
  return std::dynamic_pointer_cast<UpgradableItemViewModel>(Injected<ItemModelProvider>()->Find(about->ItemId));
}

void TutorialFocus::SetDepth(const Ref<GameObject>& object, float z) {
  auto rectangle = object->GetComponent<RectTransform>();
  rectangle->SetAnchoredPosition3D({rectangle->AnchoredPosition().X, rectangle->AnchoredPosition().Y, z});
}

// Puts the objects and the catcher at -7 and the blocker at -7 + 5 = -2, so the blocker lies
// behind them but in front of whatever stays at 0. Objects from earlier calls stay in the list.
void TutorialFocus::RaiseAll(const std::vector<Ref<GameObject>>& objects) {
  for (auto& object : objects) SetDepth(object, FrontDepth);
  SetOverlayDepths(BlockerDepth, FrontDepth);
  Ref<FocusCatcher> catcher = FocusCatcher::Get();
  catcher->Raised.insert(catcher->Raised.end(), objects.begin(), objects.end());
  catcher->Clicks().AddListener(catcher, &FocusCatcher::OnCatcherLower);
}

void TutorialFocus::LowerAll() {
  Ref<FocusCatcher> catcher = FocusCatcher::Get();
  // Empties the list while taking it over, so a second call has nothing left to move. The check
  // below skips objects destroyed in the meantime.
  for (auto& object : std::exchange(catcher->Raised, {})) {
    if (object) SetDepth(object, 0);
  }
  SetOverlayDepths(0, 0);
  catcher->Clicks().RemoveListener(catcher, &FocusCatcher::OnCatcherLower);
}

void TutorialFocus::SetFrozen(UpgradeDetailsPanel& panel, bool isFrozen) {
  panel.TripleA->GetComponent<Animator>()->SetEnabled(!isFrozen);
  // A stopped animator can't finish a fade, so the group is made fully opaque by hand.
  if (isFrozen) panel.TripleA->GetComponent<CanvasGroup>()->Alpha = 1;
  panel.GetComponent<Animator>()->SetEnabled(!isFrozen);
  panel.CloseButton->SetInteractable(!isFrozen);
  const Ref<Component> blocks[] = {panel.TripleB, panel.ItemList, panel.CostPanel};
  for (auto& block : blocks) ComponentUtil::GetOrAddOn<CanvasGroup>(block)->BlocksRaycasts = !isFrozen;
}

void TutorialFocus::LockPanel(const Ref<UpgradeDetailsPanel>& panel) {
  SetFrozen(*panel, true);
  panel->TripleA->GroupCanvas->BlocksRaycasts = false;
  Ref<FocusCatcher> catcher = FocusCatcher::Get();
  catcher->LockedPanel = panel;
  catcher->Clicks().AddListener(catcher, &FocusCatcher::OnCatcherUnlock);
}

void TutorialFocus::UnlockPanel(const Ref<UpgradeDetailsPanel>& panel) {
  SetFrozen(*panel, false);
  panel->TripleA->GroupCanvas->BlocksRaycasts = true;
  Ref<FocusCatcher> catcher = FocusCatcher::Get();
  catcher->Clicks().RemoveListener(catcher, &FocusCatcher::OnCatcherUnlock);
}

}  // namespace game
