/*
 * Implements tutorial steps that operate the menu in the player's place or wait for something in
 * it. Most of them act in Begin and complete in the same call, whereas HookedStep, HintStep and
 * StoreTabStep can stay waiting until a prompt, a hidden hint bubble or a reopened screen
 * completes them. Such late callbacks check that the step is still waiting, because it may have
 * ended by another way.
 */
#include "tutorial/menu_steps.h"

#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "menus/garage/item_screen_navigator.h"
#include "menus/items/snap_item_selector.h"
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/store_tabs.h"
#include "menus/players/pointer_hint.h"
#include "platform/ui/button.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"
#include "services/boot/engine_state.h"
#include "ui/animation/animated_panel.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_events.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/menu/view_queries.h"
#include "ui/tutorial/tutorial_components.h"

namespace game {

void GarageStep::Begin() {
  ScreenStateManager::Instance()->GoHomeOrOpenAlternate();
  Complete();
}

void ClickingStep::Begin() {
  Pressed->OnClick.Invoke();
  Complete();
}

void ActivatingStep::Begin() {
  GetGameObject()->SetActive(true);
  Complete();
}

void SecondListStep::Begin() {
  Navigator->ShowSecondList();
  Complete();
}

namespace {

// The first part is null if the step has no item, or if the item's entity is not known.
MenuPairMessage QuestionAbout(IEntity& step) {
  auto* item = step.TryGetComponentOf<StepItemComponent>();
  const bool isKnown = item && EntityLookup::HasEntity(item->ItemId);
  return {isKnown ? EntityLookup::GetEntityById(item->ItemId).Share() : nullptr, step.Share()};
}

}  // namespace

void QueryStep::Begin() {
  MenuPairMessage question = QuestionAbout(*Data->Entity);
  EventDispatch::Schedule(question);
  Complete();
}

void StepPrompt::Finish() {
  // The callback is cleared before it runs, so a second Finish does nothing.
  if (auto action = std::exchange(OnDone, nullptr)) action();
}

void HookedStep::Begin() {
  MenuPairMessage question = AsksAboutItem ? QuestionAbout(*Data->Entity) : MenuPairMessage(nullptr, nullptr);
  question.Count = Count;
  EventDispatch::Schedule(question);
  // The question is a local object, so a system has to put its prompt into it while Schedule runs.
  // Without a prompt nothing could end the step later, and it completes here.
  if (!question.Object) return Complete();
  const auto& prompt = question.Object.As<Ref<StepPrompt>>();
  prompt->Text->SetContent(Data->Text);
  prompt->OnDone = [self = Ref<HookedStep>(this)] {
    if (self && self->IsWaiting()) self->Complete();
  };
}

void SelectorStep::Begin() {
  // If the screen has no selector, the receiver keeps the one it had.
  if (auto selector = Screen->GetComponentInChildren<SnapItemSelector>(true)) Receiver->Selector = selector;
  Complete();
}

void HintStep::Begin() {
  hint = FindObjectOfType<PointerHint>(true);
  if (!hint) return Complete();
  hint->ShowAt(Data->Anchor->Position(), Data->Anchor->Pivot(), 1);
  hint->Label->SetContent(Data->Text);
  hint->Bubble->OnHidden = [self = Ref<HintStep>(this)] {
    if (!self || !self->IsWaiting()) return;
    // Set before completing, so that a condition checked during Complete already finds this frame
    // and HintPause holds back the next hint.
    ClosedIn = Time::FrameCount();
    self->Complete();
  };
}
/// Follows the anchor, which may still be moving.
void HintStep::LateUpdate() {
  if (!IsWaiting()) return;
  for (auto& rectangle : {hint->GetComponent<RectTransform>(), hint->Bubble->GetComponent<RectTransform>()})
    rectangle->SetPosition(Data->Anchor->Position());
}
void HintStep::Release() {
  if (hint) hint->Hide();
}
void HintStep::OnDisable() {
  if (IsWaiting() && EngineState::IsRunning()) Release();  // the player has left the screen with a key
}

bool HintPause::IsSatisfied(std::int64_t) {
  return !BackOverride::IsTaken() && *HintStep::ClosedIn != Time::FrameCount();
}

void HidePanelsStep::Begin() {
  Panels->HideAll();
  Panels->CurrentIndex = 0;
  Complete();
}

void ShowPanelStep::Begin() {
  Panels->ShowOnly(Index);
  ScreenStateManager::SendScreenEvent(Index == 1 ? ScreenCode::GuidedSecondPanel : ScreenCode::GuidedPanel);
  Complete();
}

// The system below calls this on every StoreTabStep it finds, but only a waiting one may switch
// the tab. Without a menu the step still completes, so the tutorial does not hang.
void StoreTabStep::OnScreenReopened() {
  if (!IsWaiting()) return;
  MenuTabsPanel::SelectTab(1);
  if (auto menu = ScreenStateManager::Instance()) {
    ScreenStateManager::RefreshActiveList();
    menu->OpenStateThreeEntry();
  }
  Complete();
}

// Not satisfied without a menu either, as there is no state to compare.
bool OutsideStoreCondition::IsSatisfied(std::int64_t) {
  auto menu = ScreenStateManager::Instance();
  return menu && menu->State() != ScreenState::Store;
}

namespace {

struct StoreTabStepSystem : EntityLookup {
  StoreTabStepSystem() { On<&StoreTabStepSystem::LeadOn>(); }
  void LeadOn(ScreenReopenedEvent&, Node&) {
    for (auto& step : Object::FindObjectsOfType<StoreTabStep>()) step->OnScreenReopened();
  }
};
INSTALL("MenuScreensInstaller.Install", 500, StoreTabStepSystem);

}  // namespace
}  // namespace game
