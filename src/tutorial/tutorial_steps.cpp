/*
 * Runs the simple tutorial steps and two helpers for their triggers. A step's Begin fills in Data
 * for the shared overlay, activates its own object or sends an event; then it completes at once or
 * waits for a click, a timer, an answer or its own Update. AnswerStep and CarouselSelectStep lock
 * the menu without a panel, and unlock the buttons before they call Complete.
 */
#include "tutorial/tutorial_steps.h"

#include "framework/engine/event_dispatch.h"
#include "menus/items/item_model_provider.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/snap_item_selector.h"
#include "menus/navigation/store_tabs.h"
#include "services/boot/engine_access.h"
#include "tutorial/tutorial_queries.h"
#include "ui/tutorial/tutorial_components.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

namespace {

TutorialOverlay& Overlay() { return *TutorialOverlay::Instance(); }

}  // namespace

void AnswerStep::Begin() {
  Overlay().LockWithoutPanel();
  GetGameObject()->SetActive(true);
}

std::int64_t AnswerStep::StepKey() const { return Data->Entity->GetComponentOf<TutorialStepComponent>().StepId; }

// A rejected answer takes this path too, so a refusal moves the step on in the same way.
void AnswerStep::OnAnswerAccepted() {
  if (!IsWaiting()) return GetGameObject()->SetActive(false);  // the player has already ended the step
  if (CompleteOnAnswer) {
    Overlay().UnlockButtons();
    Complete();
  } else {
    Data->ContinueOnClick = true;
    Overlay().RebindStep(Data);
  }
  GetGameObject()->SetActive(false);
}

void TimedHighlightStep::Begin() {
  Data->Anchor = Anchor;
  Data->ContinueOnClick = false;
  Overlay().Show(Data, true, {Target->GetGameObject()});
  InvokeAfter(Duration, &TutorialStep::Complete);
}

void ConditionalHighlightStep::Begin() {
  ItemConditionQuery query;
  query.ItemId = ItemId();
  // Handlers write the result into this local query during the call, so IsMet can be read right
  // after it.
  EventDispatch::Schedule(query);
  if (query.IsMet) {
    EngineAccess::SendEventToOwnEntity<StepConditionMetEvent>(Data->Entity);
    return Complete();
  }
  GetGameObject()->SetActive(true);
  TimedHighlightStep::Begin();
}

void ViewStep::Begin() {
  Data->Kind = StepKind::SceneView;
  Data->Anchor = Anchor;
  Data->ViewValue = ViewValue;
  Data->MarkerPrefab = MarkerPrefab;
  Data->ContinueOnClick = true;
  Overlay().Show(Data, BlockInput);
}

void HomeTabStep::Begin() {
  MenuTabsPanel::SelectTab(0);
  Overlay().LockWithoutPanel();
  GetGameObject()->SetActive(true);
}

void MessageStep::Begin() {
  Overlay().ShowMessage(*Data, EventDispatch::ScheduleNew<MessageVariantQuery>(Data->Entity.get()).Variant);
}

void NoticeStep::Begin() {
  EngineAccess::SendEventToOwnEntity<StepNoticeEvent>(Data->Entity);
  Complete();
}

void PanelReturnStep::ReturnToPanel() {
  Data->ContinueOnClick = true;
  Overlay().RebindStep(Data);
  GetGameObject()->SetActive(true);
}

bool CarouselSelectStep::IsItemSelected() const {
  Ref<ItemTileView> tile = Selector->HasSelection() ? Selector->SelectedView() : nullptr;
  return tile && tile->Selected && tile->Item->Market().Id() == ItemId();
}

void CarouselSelectStep::Begin() {
  Overlay().LockWithoutPanel();
  const auto item = Injected<ItemModelProvider>()->Find(ItemId());
  if (!IsItemSelected()) Selector->SelectEntity(item, false);
  // Update completes the step now if the tile already counts as selected; otherwise the frame
  // updates try again.
  if (item && Selector->HasSelection() && Selector->SelectedView()->Item == item) return Update();
  Release();  // the item is not for sale, and waiting for its selection would lock the menu forever
  Complete();
}

void CarouselSelectStep::Update() {
  if (!IsWaiting() || !IsItemSelected()) return;
  Release();
  Complete();
}

void CarouselSelectStep::Release() { Overlay().UnlockButtons(); }

bool StepStateCondition::IsSatisfied(std::int64_t stepId) {
  StepStateQuery query;
  query.Subject = stepId;
  EventDispatch::Schedule(query);
  return query.Answer == ExpectedValue;
}

// Fires on the first frame where the summed time reaches Delay: with 0.5 and frames of 0.2 s, that
// is the third, at 0.6. Then it disables itself and elapsed stays, so a new wait needs Restart as
// well as enabling.
void DelayedTutorialTrigger::Update() {
  elapsed += Time::DeltaTime();
  if (Delay > elapsed) return;
  Fired = true;
  SetEnabled(false);
  GetComponent<TutorialStepTrigger>()->Activate();
}

}  // namespace game
