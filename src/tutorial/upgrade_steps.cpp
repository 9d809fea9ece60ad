/*
 * Guides the player through the upgrade window: steps lock or freeze it, raise a few objects, wait
 * for a click, a drag or the window's closing, and then undo their changes. The usual end is
 * Finish, which calls Release and then Complete, so cleanup belongs in Release. The focus steps
 * differ: they call Complete alone and leave their highlight to later steps. Coroutines test
 * IsWaiting after a wait, because Update ends a step once the window begins to close. The static
 * Armed flag links the steps with a system that reopens the window.
 */
#include "tutorial/upgrade_steps.h"

#include "framework/system.h"
#include "menus/items/pending_purchase.h"
#include "menus/upgrades/screen/upgrade_progress_view.h"
#include "menus/upgrades/screen/upgrade_screen.h"
#include "menus/upgrades/window/slot_drop_controller.h"
#include "menus/upgrades/window/upgrade_cost_panel.h"
#include "menus/upgrades/window/upgrade_window.h"
#include "menus/upgrades/window/window_triple.h"
#include "platform/animation/animator.h"
#include "platform/ui/ui.h"
#include "tutorial/tutorial_focus.h"
#include "ui/building/component_util.h"
#include "ui/buttons/toggles.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"
#include "ui/tutorial/tutorial_panels.h"

namespace game {

namespace {

TutorialOverlay& Overlay() { return *TutorialOverlay::Instance(); }
EngineEvent<>& ClicksOf(const Ref<GameObject>& button) { return button->GetComponent<Button>()->OnClick; }

/// Makes a button of the frozen window clickable.
void Offer(const Ref<GameObject>& button) {
  ComponentUtil::GetOrAdd<CanvasGroup>(button)->IgnoreParentGroups = true;
  Overlay().AllowButton(button->GetComponent<Button>());
  button->GetComponent<Button>()->SetInteractable(true);
}
// Skips a button that has no group, so a Release can call it even if the step ended before Offer.
void Withdraw(const Ref<GameObject>& button) {
  if (auto group = button->GetComponent<CanvasGroup>()) group->IgnoreParentGroups = false;
}

class UpgradeDetailsAutoOpenSystem : public EntityLookup {
 public:
  UpgradeDetailsAutoOpenSystem() { On<&UpgradeDetailsAutoOpenSystem::OnDetailsEvent>(); }

  // Armed is set when the player closes the hint of an ItemViewHintStep and cleared by the click
  // on the upgrade button. Between the two, the window is opened each time the one matching step
  // starts.
  void OnDetailsEvent(StepStartingEvent&, NodeWith<TutorialStepComponent>& step,
                      Joined<TutorialGroupComponent, NodeWith<TutorialComponent>> tutorial,
                      All<NodeWith<UpgradeWindowHolder>> holder) {
    if (!*UpgradeDetailsAutoOpen::Armed || tutorial->Its->TutorialId != UpgradeDetailsAutoOpen::TutorialId) return;
    if (step.Its->StepId != UpgradeDetailsAutoOpen::StepId) return;
    Debug::Log("The tutorial opens the upgrade window");
    holder->Its->Window->Open(true);
  }
};
INSTALL("MenuFeaturesInstaller.RegisterSystems", 500, UpgradeDetailsAutoOpenSystem);

}  // namespace

UpgradableItem UpgradeWindowStep::Item() const {
  UpgradableItem item = TutorialFocus::FindItemForStep(*Data);
  if (!item) ThrowNullReference("module of a step");
  return item;
}

bool UpgradeWindowStep::IsListed() const {
  return Panel->ItemList->Rows.Contains(TutorialFocus::FindItemForStep(*Data));
}

Ref<GameObject> UpgradeWindowStep::ItemView() const {
  auto* card = Panel->ItemViews.Find(Item());
  return card ? (*card)->GetGameObject() : Panel->ItemList->Rows.At(Item())->GetGameObject();
}

void UpgradeWindowStep::SelectItem() const {
  UpgradeSelection& selection = *Panel->Selection;
  if (selection.Current() == Item()) return;
  auto* card = Panel->ItemViews.Find(Item());
  card ? selection.Select(*card) : selection.SelectRow(Panel->ItemList->Rows.At(Item()));
}

void UpgradeWindowStep::Raise(const std::vector<Ref<GameObject>>& objects) {
  TutorialFocus::RaiseAll(objects);
  for (auto& object : objects) Overlay().AddRaisedTarget(object);
}

void UpgradeWindowStep::MakeItemClickThrough() {
  // Stored because ItemView may return the row now and the card later, once the player owns the
  // module; the undo must reach the same object.
  clickThrough = ItemView();
  ComponentUtil::GetOrAdd<CanvasGroup>(clickThrough)->BlocksRaycasts = false;
  Overlay().ClickedBeside.AddListener(this, &UpgradeWindowStep::OnCatcherClicked);
}

// Runs from the overlay's event, from Release and from other cleanup, so it must bear repeated
// calls: the exchange empties clickThrough, and a second call finds nothing to restore.
void UpgradeWindowStep::OnCatcherClicked() {
  Overlay().ClickedBeside.RemoveListener(this, &UpgradeWindowStep::OnCatcherClicked);
  if (auto view = std::exchange(clickThrough, nullptr)) view->GetComponent<CanvasGroup>()->BlocksRaycasts = true;
}

void UpgradeWindowStep::ShowOverlay() {
  Data->Anchor = Anchor;
  Overlay().Show(Data, true, {}, FrameTarget);
}

void UpgradeWindowStep::Update() {
  if (IsWaiting() && Panel->GetComponent<Animator>()->GetBool(UpgradeDetailsPanel::ClosingFlag)) Finish();
}

void UpgradeWindowStep::Release() {
  OnCatcherClicked();
  TutorialFocus::LowerAll();
  TutorialFocus::UnlockPanel(Panel);
}

void UpgradeWindowStep::Finish() {
  Release();
  Complete();
}

Routine UpgradeWindowStep::FinishAtEndOfFrame() {
  co_await EndOfFrame();
  Finish();
}

void HintPanelStep::Begin() {
  TutorialFocus::LockPanel(Panel);
  CollectTargets();
  Raise(TargetList);
  Data->ContinueOnClick = true;
  Overlay().Frame->GetGameObject()->SetActive(false);
  ShowOverlay();
  StartCoroutine(ArmContinue());
}

/// Waits two frames, so that the click that has started the step does not end it.
Routine HintPanelStep::ArmContinue() {
  co_await EndOfFrame();
  co_await EndOfFrame();
  if (!IsWaiting()) co_return;  // the window has closed, and another step uses the panel
  Overlay().StepPanel->OnClosed = [self = Ref<HintPanelStep>(this)] { self->Continue(); };
}

void HintPanelStep::Release() {
  Overlay().StepPanel->ClearClosedCallback();
  UpgradeWindowStep::Release();
}

// Each entry may be null, when no child of that line is active. With children inactive, active,
// active, the second one is returned.
std::array<Ref<Transform>, 2> HintPanelStep::FirstPlaces() const {
  const UpgradableItemList& list = *Panel->ItemList;
  const auto& shown = list.KindOne.Root->ActiveSelf() ? list.KindOne : list.OtherKinds;
  auto first = [](const Ref<Transform>& line) -> Ref<Transform> {
    for (const auto& place : line->Children()) {
      if (place->GetGameObject()->ActiveSelf()) return place;  // a place without a module is inactive
    }
    return nullptr;
  };
  return {first(shown.GradeZero), first(shown.OtherGrades)};
}

// The base version unlocks the panel before Close is called. Since Finish calls Release first, the
// window is told to close before the step completes.
void HintTargetsOpenStep::Release() {
  HintPanelStep::Release();
  Panel->Close();
}

void HintPanelPairStep::CollectTargets() {
  for (auto& place : FirstPlaces()) {
    if (place) TargetList.push_back(place->GetGameObject());
  }
}

void HintPanelRowsStep::CollectTargets() {
  for (auto& place : FirstPlaces()) {
    if (!place) continue;
    for (auto& row : place->Children()) TargetList.push_back(row->GetGameObject());
  }
}

// Armed has to be set before Finish, whose Complete call lets the tutorial move on to the step
// that reads it. If the window closes by itself, Update calls Finish directly and Armed stays as
// it was.
void ItemViewHintStep::Continue() {
  UpgradeDetailsAutoOpen::Armed = true;
  Finish();
}

Routine HintPanelButtonStep::ShowAtEndOfFrame() {
  co_await EndOfFrame();
  if (!IsWaiting()) co_return;  // the window has closed in the meantime
  const Ref<GameObject> button = Panel->CostPanel->UnlockArea;
  // A battle since the previous step may have changed the selection.
  if (IsListed()) SelectItem();
  if (!button->ActiveInHierarchy()) co_return Finish();  // the player has the module, or not enough points
  TutorialFocus::LockPanel(Panel);
  Raise({button});
  ClicksOf(button).AddListener(this, &HintPanelButtonStep::OnButtonClicked);
  Offer(button);
  ShowOverlay();
  while (IsWaiting() && button->ActiveInHierarchy()) co_await NextFrame();
  if (IsWaiting()) Finish();  // the player got the module in another way
}

void HintPanelButtonStep::Release() {
  ClicksOf(Panel->CostPanel->UnlockArea).RemoveListener(this, &HintPanelButtonStep::OnButtonClicked);
  Withdraw(Panel->CostPanel->UnlockArea);
  UpgradeWindowStep::Release();
}

void SelectUpgradeStep::Begin() {
  // HoldLayout is static and stays set until Release, so the coroutine below calls Finish when it
  // gives up instead of just returning.
  TutorialOverlay::HoldLayout = true;
  StartCoroutine(ShowWhenListed());
}

/// Freezes the window after its opening animation, which also fills the window.
Routine SelectUpgradeStep::ShowWhenListed() {
  float waited = 0;
  // Time counts only while Closed is set and no purchase of the module is pending, so neither the
  // opening animation nor a slow purchase uses up Patience. With frames of 0.5 s, six add up to
  // 3.0, which is not above the limit; the seventh gives 3.5 and the step gives up.
  while (!Panel->Closed || !Panel->ItemViews.Contains(TutorialFocus::FindItemForStep(*Data))) {
    if (waited > Patience) co_return Finish();
    const UpgradableItem item = TutorialFocus::FindItemForStep(*Data);
    const bool isBeingBought = item && PendingPurchaseComponent::IsOn(item->MarketEntity());
    if (Panel->Closed && !isBeingBought) waited += Time::DeltaTime();
    co_await NextFrame();
    if (!IsWaiting()) co_return;
  }
  if (Item()->AttachedObject) co_return Finish();
  TutorialFocus::SetFrozen(*Panel, true);
  const Ref<GameObject> card = ItemView(), slots = Panel->TripleA->GetGameObject();
  TutorialFocus::RaiseAll({slots, card});
  SelectItem();
  Panel->DropController->Moved.AddListener(this, &SelectUpgradeStep::OnSelectionChanged);
  const auto group = ComponentUtil::GetOrAdd<CanvasGroup>(card);
  group->IgnoreParentGroups = true;  // so that the player can drag the card out of the frozen list
  group->BlocksRaycasts = true;      // an earlier step may have disabled clicks on the card
  Overlay().AddRaisedTarget(slots);
  Overlay().AddRaisedTarget(card->GetTransform()->Parent()->GetGameObject());
  Overlay().ClickedBeside.AddListener(this, &SelectUpgradeStep::RestorePanel);
  ShowOverlay();
}

// Two kinds of move are ignored: one of another module, and one that does not start at this
// module's row, such as a move from slot to slot. The null tests come first because a move may
// lack an item or a source.
void SelectUpgradeStep::OnSelectionChanged(const SlotMove& move, const SlotMove&) {
  if (!move.Item || move.Item->GetGameObject() != ItemView())
    return Debug::Log("The tutorial waits for another module");
  if (!move.From || move.From->GetGameObject() != Panel->ItemList->Rows.At(Item())->GetGameObject()) {
    return Debug::Log("The tutorial waits until the module is dragged from its row");
  }
  // Finish removes this listener from Moved, so it is put off until the call that raises Moved is
  // over.
  StartCoroutine(FinishAtEndOfFrame());
}

void SelectUpgradeStep::RestorePanel() {
  TutorialFocus::SetFrozen(*Panel, false);
  Overlay().ClickedBeside.RemoveListener(this, &SelectUpgradeStep::RestorePanel);
}

void SelectUpgradeStep::Release() {
  Panel->DropController->Moved.RemoveListener(this, &SelectUpgradeStep::OnSelectionChanged);
  // Uses the plain lookup because Item() throws without a module, and this also runs when the step
  // gave up waiting for one.
  if (auto* card = Panel->ItemViews.Find(TutorialFocus::FindItemForStep(*Data))) Withdraw((*card)->GetGameObject());
  TutorialFocus::LowerAll();
  RestorePanel();
  TutorialOverlay::HoldLayout = false;
}

Routine FilledWindowStep::WaitForContent() {
  while (!Panel->Closed) co_await NextFrame();
  if (IsWaiting()) OnContentReady();
}

// OnContentReady completes these steps without Release, so their raised objects and click-through
// view may still be in place here and have to be undone. These steps do not lock the panel, so
// there is no lock to lift.
void ModuleFocusStep::Abandon() {
  if (!Data) return;
  FilledWindowStep::Abandon();
  OnCatcherClicked();
  TutorialFocus::LowerAll();
}

void ItemSlotFocusStep::OnContentReady() {
  if (!IsListed()) return Complete();
  Raise({ItemView()});
  SelectItem();
  MakeItemClickThrough();
  // This listener outlives the step: Complete follows at once, and the click on UnlockArea comes
  // later. It then makes the item's view clickable again.
  ClicksOf(Panel->CostPanel->UnlockArea).AddListener(this, &ItemSlotFocusStep::OnConfirmClicked);
  Complete();
}

void ItemSlotFocusStep::OnConfirmClicked() {
  ClicksOf(Panel->CostPanel->UnlockArea).RemoveListener(this, &ItemSlotFocusStep::OnConfirmClicked);
  OnCatcherClicked();
}

void UpgradeFocusStep::OnContentReady() {
  if (!IsListed()) return Complete();
  Raise({ItemView(), Panel->TripleA->GetGameObject()});
  SelectItem();
  Complete();
}

void UpgradeButtonStep::OnContentReady() {
  const Ref<GameObject> button = Panel->CostPanel->PrimaryCostArea;
  TutorialFocus::LockPanel(Panel);
  MakeItemClickThrough();
  Raise({ItemView(), Panel->TripleA->GetGameObject(), button});
  Offer(button);
  SelectItem();
  ClicksOf(button).AddListener(this, &UpgradeButtonStep::OnUpgradeClicked);
  ShowOverlay();
}

void UpgradeButtonStep::OnUpgradeClicked() {
  // Removed at once, so a second click in the same frame cannot start a second FinishAtEndOfFrame.
  ClicksOf(Panel->CostPanel->PrimaryCostArea).RemoveListener(this, &UpgradeButtonStep::OnUpgradeClicked);
  UpgradeDetailsAutoOpen::Armed = false;
  StartCoroutine(FinishAtEndOfFrame());
}

void UpgradeButtonStep::Release() {
  ClicksOf(Panel->CostPanel->PrimaryCostArea).RemoveListener(this, &UpgradeButtonStep::OnUpgradeClicked);
  Withdraw(Panel->CostPanel->PrimaryCostArea);
  UpgradeWindowStep::Release();
}

// If the screen has no view for the item, the step completes without selecting anything, so the
// tutorial does not stall.
void UpgradeToggleStep::Begin() {
  if (Ref<UpgradeProgressView> view = Screen->FindViewById(ItemId())) {
    Overlay().AddRaisedTarget(view->GetGameObject());
    Overlay().AllowButton(view->Relay()->Toggle());
    view->Relay()->Toggle()->SetIsOn(true);
  }
  Complete();
}

}  // namespace game
