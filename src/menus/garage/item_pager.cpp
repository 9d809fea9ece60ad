/*
 * Turns through a row of entries and announces the item of the entry that the player turned to.
 * Buttons, keys and swipes all go through MoveBy, which keeps the index in range, to SetIndex,
 * which stores Index and TargetX. Update then moves Content a little in each frame until its
 * offset equals TargetX.
 */
#include "menus/garage/item_pager.h"

#include "framework/engine/event_dispatch.h"
#include "model/items/item_events.h"
#include "platform/animation/animator.h"
#include "platform/machine/input.h"
#include "platform/ui/ui.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_ext.h"
#include "ui/menu/back_override.h"
#include "ui/text_input/text_focus.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {

void ItemPager::Awake() {
  PreviousButton->OnClick.AddListener(this, &ItemPager::Previous);
  NextButton->OnClick.AddListener(this, &ItemPager::Next);
}

int ItemPager::EntryCount() const { return Content->ChildCount(); }
float ItemPager::EntryX(int index) const {
  return EntryCount() == 0 ? 0 : Content->GetChild(index)->GetComponent<RectTransform>()->AnchoredPosition().X;
}
// Content moves left to show later entries, so the offset is the negated position: at X = -320 the
// offset is 320.
float ItemPager::CurrentOffset() const { return -Content->AnchoredPosition().X; }
void ItemPager::MoveContentBy(float distance) {
  Content->SetAnchoredPosition(Content->AnchoredPosition() - Vector2(distance, 0));
}

Ref<RectTransform> ItemPager::Add() {
  Ref<GameObject> entry = Instantiate(EntryPrefab, Content);
  if (EntryCount() == 1) Select(0);
  return entry->GetComponent<RectTransform>();
}

// If the visible entry goes, a neighbour is selected first. For entry 0 of 3, MoveBy makes Index
// 1, and SetIndex then lowers it to 0, because the neighbour has moved up one place.
void ItemPager::RemoveAt(int index) {
  Ref<GameObject> entry = Content->GetChild(index)->GetGameObject();
  if (index == Index && EntryCount() > 1) MoveBy(index == 0 ? +1 : -1, true);
  SceneObjectUtil::Discard(entry);
  SetIndex(index < Index ? Index - 1 : Index, true, false);
}

void ItemPager::Clear() {
  SceneObjectUtil::DestroyChildren(Content);
  Index = 0;
}

// An instant move needs the layout rebuilt first, because EntryX reads positions that the layout
// sets. With notify false, no ItemSelectedEvent is sent.
void ItemPager::SetIndex(int index, bool instant, bool notify) {
  if (instant) LayoutRebuilder::ForceRebuildLayoutImmediate(Content);
  Index = index;
  TargetX = EntryX(index);
  SnapPending = instant;
  if (instant) MoveContentBy(TargetX - CurrentOffset());
  if (notify && EntryCount() > 0) Select(Index);
}

void ItemPager::Select(int index) {
  auto link = Content->GetChild(index)->GetComponent<PagerEntryLink>();
  if (link && link->Target) EventDispatch::ScheduleNew<ItemSelectedEvent>(link->Target.get());
}

void ItemPager::SetPriceShown(bool isShown) { Animator->SetBool(PriceFlag, isShown); }
void ItemPager::SetLockedShown(bool isShown) { Animator->SetBool(LockedFlag, isShown); }

void ItemPager::OnEndDrag(PointerEventData* data) { OnSwipe(data->Position.X - data->PressPosition.X); }
void ItemPager::OnSwipe(float deltaX) {
  if (deltaX != 0 && !TutorialOverlay::IsActive()) MoveBy(deltaX < 0 ? +1 : -1, false);
}

void ItemPager::Update() {
  Glide();
  FollowKeys();
  ShowArrows();
}

// While SnapPending is set, the target is read again, so a late layout change is followed by a
// jump and not a glide. Otherwise the step is limited: at 1500 pixels/s, a frame of 0.02 s moves
// at most 30 pixels.
void ItemPager::Glide() {
  if (SnapPending) TargetX = EntryX(Index);
  if (Mathf::Approximately(TargetX, CurrentOffset())) return;
  const float left = TargetX - CurrentOffset(), step = Time::DeltaTime() * GlideSpeed;
  MoveContentBy(std::exchange(SnapPending, false) ? left : Mathf::Clamp(left, -step, step));
}

void ItemPager::FollowKeys() {
  const int turn = Input::GetButtonDown(NextInput) ? +1 : Input::GetButtonDown(PreviousInput) ? -1 : 0;
  if (turn == 0 || TextFocus::IsEditingText() || TutorialOverlay::IsActive()) return;
  if (!BackOverride::IsTaken()) MoveBy(turn, false);  // keys are ignored while a popup is open
}

// For entries at 0, 320 and 640, both arrows are shown at offset 320, but only Next at 0 and only
// Previous at 640. The slack absorbs rounding. canTurn is tested first, because EntryX(1) needs a
// second entry.
void ItemPager::ShowArrows() {
  constexpr float slack = 0.01f;
  if (const auto group = GetComponent<CanvasGroup>()) {
    group->Alpha = EntryCount() > 0 ? 1 : 0;
    group->BlocksRaycasts = EntryCount() > 0;
  }
  const bool canTurn = EntryCount() > 1 && !TutorialOverlay::IsActive();
  UiExt::SetActive(PreviousButton, canTurn && CurrentOffset() > EntryX(1) - slack);
  UiExt::SetActive(NextButton, canTurn && CurrentOffset() < EntryX(EntryCount() - 2) + slack);
}

}  // namespace game
