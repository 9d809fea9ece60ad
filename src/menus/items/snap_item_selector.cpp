/*
 * Runs a strip of tiles in which one tile is selected and glides to the middle. Dragging, scroll
 * events, the wheel axis and SelectEntity only change SelectedIndex; LateUpdate then compares it
 * with lastIndex, reports a difference once and moves Content. Views is a pool whose first Count
 * entries are in use, so loops over items end at Count. Whatever rebinds or removes tiles clears
 * the selection first, because both indexes refer to positions in Views.
 */
#include "menus/items/snap_item_selector.h"

#include "framework/engine/event_dispatch.h"
#include "menus/items/item_tile_view.h"
#include "menus/items/item_view_model.h"
#include "platform/machine/input.h"
#include "platform/ui/ui.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/building/widget_tree.h"
#include "ui/input/wheel_guard.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/back_override.h"
#include "ui/tooltips/tooltip.h"
#include "ui/tutorial/tutorial_overlay.h"

namespace game {
namespace {

bool IsTutorialShown() {
  auto overlay = TutorialOverlay::Instance();
  return overlay && overlay->IsShown;
}

}  // namespace

Ref<SnapItemSelector> SnapItemSelector::Build(GameObject& object, const Ref<ItemTileView>& tile) {
  // An invisible image lets the player drag the strip anywhere.
  object.AddComponent<Image>()->SetColor(Color::Clear);
  object.AddComponent<Mask>();
  auto selector = object.AddComponent<SnapItemSelector>();
  selector->ViewPrefab = tile;
  object.Child("Content", [&](GameObject& content) {
    selector->Content = Ui::Place(content, {0.5f, 0.5f}, {}, {0, WidgetTree::RectOf(tile)->Rect().Height});
    auto row = content.AddComponent<HorizontalLayoutGroup>();
    row->SetSpacing(Gap::Inside);
    row->SetChildControlWidth(false);
    row->SetChildControlHeight(false);
    row->SetChildForceExpandWidth(false);
  });
  return selector;
}

void SnapItemSelector::AddView() { Views.push_back(Instantiate(ViewPrefab, Content)); }

void SnapItemSelector::ClearSelection() {
  if (lastIndex >= 0 && lastIndex < std::ssize(Views) && Views[lastIndex]) Views[lastIndex]->Deselect();
  // With both at -1, the next selection is reported even if it has the same index as before.
  // Clearing itself calls no SelectionChanged.
  SelectedIndex = lastIndex = -1;
}

void SnapItemSelector::SetItems(const std::vector<std::shared_ptr<ItemViewModel>>& items) {
  ClearSelection();
  while (Views.size() < items.size()) AddView();
  Count = static_cast<int>(items.size());
  for (int i = 0; i < std::ssize(Views); ++i) {
    // Tiles beyond the items are hidden and kept for later: 5 views with 3 items leave 2 inactive.
    UiExt::SetActive(Views[i], i < Count);
    if (i < Count) Views[i]->Bind(items[i], this);
  }
  // SelectEntity may need the positions of new tiles at once.
  LayoutRebuilder::ForceRebuildLayoutImmediate(Content);
}

int SnapItemSelector::RemoveEntity(EntityId marketItem) {
  ClearSelection();
  // Removes at most one tile, the last that matches. The selection is gone even if none does.
  for (int i = Count - 1; i >= 0; --i) {
    if (Views[i]->Item->Market().Id() != marketItem) continue;
    SceneObjectUtil::Discard(Views[i]->GetGameObject());
    Views.erase(Views.begin() + i);
    --Count;
    break;
  }
  return Count;
}

float SnapItemSelector::TileX(int index) const { return WidgetTree::RectOf(At(Views, index))->AnchoredPosition().X; }

void SnapItemSelector::SelectEntity(const std::shared_ptr<ItemViewModel>& item, bool snap) {
  if (HasSelection() && SelectedView()->Item == item) return;
  for (int i = 0; i < Count; ++i) {
    if (Views[i]->Item != item) continue;
    SelectedIndex = i;
    // A tile at 300 is in the middle when Content stands at -300. Without the snap, LateUpdate
    // glides there.
    if (snap) WidgetTree::SetX(Content, -TileX(i));
  }
}

int SnapItemSelector::NearestIndex() const {
  auto distance = [&](int index) { return std::fabs(TileX(index) + Content->AnchoredPosition().X); };
  int nearest = -1;
  for (int i = 0; i < Count; ++i) {
    // The strict comparison gives a tie to the lower index. With tiles at 0, 100 and 200 and
    // Content at -130, the distances are 130, 30 and 70, so index 1 wins.
    if (nearest < 0 || distance(i) < distance(nearest)) nearest = i;
  }
  return nearest;
}

void SnapItemSelector::SelectNearest() {
  if (int nearest = NearestIndex(); nearest >= 0) SelectedIndex = nearest;
}

void SnapItemSelector::Step(bool forward) {
  // Without a selection, a step in either direction lands on tile 0, since -1 + 1 is 0 and -2 is
  // clamped to 0.
  if (Count > 0) SelectedIndex = Mathf::Clamp(SelectedIndex + (forward ? 1 : -1), 0, Count - 1);
}

void SnapItemSelector::OnBeginDrag(PointerEventData*) {
  if (!IsTutorialShown()) Dragging = true;
}

void SnapItemSelector::OnDrag(PointerEventData* data) {
  if (IsTutorialShown() || !Dragging) return;
  // The pointer moves in screen pixels, Content in canvas units: 30 pixels at a scale of 1.5 are
  // 20 units.
  const float way = data->Delta.X / GetComponentInParent<Canvas>()->ScaleFactor;
  WidgetTree::SetX(Content, Content->AnchoredPosition().X + way);
  SelectNearest();
}

void SnapItemSelector::OnEndDrag(PointerEventData*) {
  // Dragging ends even under the tutorial; otherwise LateUpdate would never glide again.
  if (std::exchange(Dragging, false) && !IsTutorialShown()) SelectNearest();
}

void SnapItemSelector::OnScroll(PointerEventData* data) {
  WheelGuard::SuppressOnce();  // the event also moves the wheel axis that FollowWheel reads
  if (IsTutorialShown() || !(Time::Now() > lastScrollTime + ScrollInterval)) return;
  lastScrollTime = Time::Now();
  Step(data->ScrollDelta.Y < 0);
}

void SnapItemSelector::LateUpdate() {
  if (HasSelection() && SelectedIndex != lastIndex) ReportSelection();
  // Asked again, because a SelectionChanged handler may have cleared the selection. An elapsed of
  // 0 makes the next glide start from wherever the strip then is.
  if (!HasSelection() || Dragging) {
    elapsed = 0;
    return;
  }
  FollowWheel();
  MoveToSelected();
}

void SnapItemSelector::ReportSelection() {
  if (lastIndex >= 0) At(Views, lastIndex)->Deselect();
  // Stored before the callback, so a selection that the handler changes is reported in the next
  // LateUpdate.
  lastIndex = SelectedIndex;
  auto view = SelectedView();
  view->Select();
  if (SelectionChanged) SelectionChanged(view);
}

void SnapItemSelector::FollowWheel() {
  // Taken on every pass, even with the wheel at rest, so that an old suppression does not swallow
  // a later turn.
  const bool isSuppressed = WheelGuard::TakeSuppressed();
  const float wheel = Input::GetAxis("MouseWheel");
  PointerBlockQuery query;
  if (wheel != 0) EventDispatch::Schedule(query);
  const bool isCovered = BackOverride::IsTaken();  // a window is open in front of the strip
  if (isSuppressed || wheel == 0 || wheelTimer < WheelRepeatInterval || query.Blocked || isCovered) {
    wheelTimer += Time::DeltaTime();
  } else {
    Step(wheel > 0);
    wheelTimer = 0;
  }
}

void SnapItemSelector::MoveToSelected() {
  const float target = -TileX(SelectedIndex), x = Content->AnchoredPosition().X;
  if (Mathf::Approximately(target, x)) {
    elapsed = 0;
    return;
  }
  if (elapsed == 0 || startX == target) startX = x;  // a move back to its own start would have the length 0
  // The speed is constant over the whole way: 300 units in 0.2 seconds make 30 units in a frame of
  // 0.02 seconds. A last step that would overshoot ends exactly on the target.
  float step = std::fabs(startX - target) * Time::DeltaTime() / MoveDuration;
  WidgetTree::SetX(Content, step < std::fabs(target - x) ? x + std::copysign(step, target - x) : target);
  elapsed += Time::DeltaTime();
}

}  // namespace game
