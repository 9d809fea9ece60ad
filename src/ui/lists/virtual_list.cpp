/*
 * Shows a long list with row frames only for the items in view, while the frames' content is
 * supplied from outside. Scrolling sets a target offset, and `Update` runs `Rebuild` until it is
 * reached: this moves the offset, creates and drops frames, places them and reports changes to the
 * list's entity through `Tell`. Child i of the list shows item `RealisedRange.Start + i`, and
 * every lookup relies on this. The selection is an index plus the entity marked for it; they are
 * matched again whenever content comes or goes, because a frame exists before its content.
 */
#include "ui/lists/virtual_list.h"

#include "framework/engine/event_dispatch.h"
#include "framework/needs/log.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/machine/input.h"
#include "platform/ui/canvas.h"
#include "platform/ui/event_system.h"
#include "platform/ui/image.h"
#include "platform/ui/pointer_reach.h"
#include "platform/ui/selectable.h"
#include "services/application/input_names.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/widget_tree.h"
#include "ui/lists/selection_events.h"
#include "ui/looks/ui_surface.h"
#include "ui/text_input/text_focus.h"

namespace game {

REGISTER(SelectionKeeperComponent);
namespace {

constexpr float Margin = 0.01f;  // a row is visible if it overlaps the viewport by more than this
constexpr float Patience = 1;    // seconds that the keyboard selection waits for a row, and then for the row's content

template <class... T>
void Trace(std::string_view text, const T&... arguments) {
  static ILog& log = Log::LoggerOf<VirtualListView>();
  log.Format(LogLevel::Debug, text, arguments...);
}

// A negative start is cut to 0, so -2 to 3 gives start 0 and count 4. If the end lies before the
// start, the range is empty.
IntRange Between(int first, int last) {
  first = std::max(first, 0);
  return {first, last < first ? 0 : last - first + 1};
}

}  // namespace

Ref<VirtualListView> VirtualListView::Build(GameObject& object) {
  UiSurface::Window(object);
  object.AddComponent<Mask>();
  auto list = object.AddComponent<VirtualListView>();
  list->RowPrefab = VirtualListRow::Prefab();
  list->EntityOwner = object.AddComponent<EntityBehaviour>();
  list->EntityOwner->EnableScoped = true;
  return list;
}

void VirtualListView::Awake() {
  // The list's own rectangle is both viewport and parent of the rows. Scrolling therefore moves
  // the rows and not this rectangle.
  content = WidgetTree::RectOf(GetGameObject());
  canvas = GetComponentInParent<Canvas>();
}

void VirtualListView::Update() {
  if (Offset == targetOffset && MeasureViewport() == viewportLength && !dragging && !needsRebuild) return;
  // Cleared before the rebuild, so that a request made during it survives until the next frame.
  needsRebuild = false;
  Rebuild();
}

void VirtualListView::OnDisable() {
  // A coroutine stopped by the disabling never reaches its own reset of this flag, and the arrow
  // keys would stay blocked.
  navigating = false;
  if (quitting) return;
  Reset();
  // After `Reset` the offsets are equal, so without this flag the first `Update` after enabling
  // could skip the rebuild.
  needsRebuild = true;
}

void VirtualListView::Reset() {
  ReleaseSelection();
  // Runs before the fields are reset, because it needs the old `RealisedRange` and offset.
  // `VisibleRange` is then cleared directly, without an event.
  LayoutRows({}, PlacesInView(), false);
  VisibleRange = {};
  Offset = targetOffset = 0;
  firstRow = ItemCount = SelectedIndex = 0;
  dragging = false;
}

void VirtualListView::SetItemCount(int count) {
  if (count == ItemCount) return;
  ItemCount = count;
  Rebuild();
}

void VirtualListView::Tell(EcsEvent& event) {
  if (auto entity = EntityOwner->Entity) {
    EventDispatch::Schedule(event, entity.get());
  } else if (IsActiveAndEnabled()) {  // a hidden list has no entity
    ThrowNullReference("entity of a list");
  }
}

float VirtualListView::MeasureViewport() const {
  return std::max(0.0f, Vertical ? content->Rect().Height : content->Rect().Width);
}

void VirtualListView::RecomputeSizes() {
  viewportLength = MeasureViewport();
  RowsPerViewport = 0;
  RowLength = 0;
  // Fits as many rows as the minimum length allows, then stretches them to fill the viewport. For
  // a viewport of 350, a minimum of 100 and a spacing of 10 this gives floor(250 / 110) + 1 = 3
  // rows of (350 - 20) / 3 = 110. If not even one row fits, both values stay 0.
  if (MinRowLength > 0 && viewportLength >= MinRowLength) {
    RowsPerViewport = TruncToInt32(std::floor((viewportLength - MinRowLength) / (MinRowLength + Spacing))) + 1;
    RowLength = (viewportLength - (RowsPerViewport - 1) * Spacing) / RowsPerViewport;
  }
  contentLength = Pitch() * ItemCount - (ItemCount > 0 ? Spacing : 0);
}

// Returns -1 where there is no item, which includes position 0 itself; `ItemsInView` adds `Margin`
// for that reason. With a pitch of 100, position 50 gives 0 and position 250 gives 2.
int VirtualListView::IndexAt(float position) const {
  if (ItemCount == 0) return -1;
  if (position < Pitch()) return position > 0 ? 0 : -1;
  int index = TruncToInt32(std::floor((position - Pitch()) / Pitch())) + 1;
  return index >= ItemCount ? -1 : index;
}

IntRange VirtualListView::ItemsInView() const {
  if (RowsPerViewport == 0) return {};
  int first = IndexAt(Offset + Margin), last = IndexAt(Offset + viewportLength - Margin);
  // A valid first item with no last one means that the viewport reaches past the end of the list,
  // so the range stops at the last item.
  return Between(first, first >= 0 && last == -1 ? ItemCount - 1 : last);
}

// Ignores `ItemCount`, so the range can include places that have no item yet. With a pitch of 100,
// a viewport of 300 and two items it has three places, while `ItemsInView` has two.
IntRange VirtualListView::PlacesInView() const {
  if (RowsPerViewport == 0) return {};
  return Between(TruncToInt32(std::floor((Offset + Margin) / Pitch())),
                 TruncToInt32(std::floor((Offset + viewportLength - Margin) / Pitch())));
}

void VirtualListView::Rebuild() {
  // Must be compared before `RecomputeSizes` stores the new length.
  bool isResized = MeasureViewport() != viewportLength;
  RecomputeSizes();
  if (isResized) {
    // A new size changes the pitch, so the offset jumps to where the same first row now starts,
    // without scrolling there.
    Offset = targetOffset = std::max(std::min(Pitch() * firstRow, MaxOffset()), 0.0f);
    ClampFirstRow();
  }
  StepOffset();
  // Rows are destroyed immediately here, because `PlaceRows` looks up children by index right
  // afterwards.
  LayoutRows(ItemsInView(), PlacesInView(), true);
  PlaceRows();
  UpdateEdges();
}

void VirtualListView::StepOffset() {
  // Scrolls one pitch per `SecondsPerRow`: with a pitch of 100, 0.2 s per row and a frame of 0.02
  // s, the step is 10. The last step lands exactly on the target, which lets the equality test in
  // `Update` stop the rebuilding.
  float step = Time::DeltaTime() * Pitch() / SecondsPerRow, way = targetOffset - Offset;
  Offset = step < std::fabs(way) ? Offset + std::copysign(step, way) : targetOffset;
}

void VirtualListView::LayoutRows(IntRange range, IntRange visible, bool immediate) {
  // Only the difference between the ranges is touched. Going from items 2-5 to 4-7 drops two rows
  // at the front and adds two at the back; ranges that do not overlap replace every row. Releases
  // come first so that the sibling indices of the new rows are right.
  if (const IntRange old = RealisedRange; range != old) {
    const int oldEnd = old.Start + old.Count, end = range.Start + range.Count;
    // Child 0 each time, because the next row moves up when one is gone.
    for (int item = old.Start; item < std::min(range.Start, oldEnd); ++item) ReleaseRow(0, immediate);
    for (int item = std::max(old.Start, end); item < oldEnd; ++item) ReleaseRow(content->ChildCount() - 1, immediate);
    for (int item = range.Start; item < std::min(old.Start, end); ++item) AcquireRow(item - range.Start);
    for (int item = std::max(range.Start, oldEnd); item < end; ++item) AcquireRow(content->ChildCount());
    // Must be set before the calls below, since `FrameAt` and the receivers of the events look up
    // rows by this range.
    RealisedRange = range;
    // A frame that scrolls back into view is new and has lost its selected look. The entity
    // follows when the content arrives.
    if (auto row = FrameAt(SelectedIndex); row && !old.Contains(SelectedIndex)) row->Select();
    ListRowsChangedEvent changed;
    changed.PreviousRange = old;
    changed.Range = range;
    Tell(changed);
  }
  if (visible != VisibleRange) {
    VisibleRange = visible;
    Tell(ListVisibleRangeEvent(visible));
  }
}

void VirtualListView::AcquireRow(int siblingIndex) {
  Trace("List: row {0} created", siblingIndex);
  auto rect = WidgetTree::RectOf(Instantiate(RowPrefab, content));
  rect->SetSiblingIndex(siblingIndex);
  // Positions are measured from the start of the list: the left or the upper edge.
  auto atEdge = [&](const Vector2& anchor) { return Vertical ? Vector2(anchor.X, 1) : Vector2(0, anchor.Y); };
  // Only the anchors along the scrolling axis change; across it the prefab's layout is kept.
  rect->SetAnchorMin(atEdge(rect->AnchorMin()));
  rect->SetAnchorMax(atEdge(rect->AnchorMax()));
}

void VirtualListView::ReleaseRow(int childIndex, bool immediate) {
  Trace("List: row {0} removed", childIndex);
  if (content->ChildCount() == 0) return;  // the rows were destroyed together with the list
  auto row = content->GetChild(childIndex)->GetGameObject();
  immediate ? DestroyImmediate(row) : SceneObjectUtil::Discard(row);
}

void VirtualListView::PlaceRows() {
  for (int i = 0; i < RealisedRange.Count; ++i) {
    auto row = WidgetTree::RectOf(content->GetChild(i));
    // The middle of the row, measured from the viewport's start. With a pitch of 110, a length of
    // 100 and an offset of 440, item 4 has its middle at 50. The vertical position is negated
    // because y grows upward.
    float middle = Pitch() * (RealisedRange.Start + i) + RowLength / 2 - Offset;
    row->SetSizeDelta(Vertical ? Vector2(row->SizeDelta().X, RowLength) : Vector2(RowLength, row->SizeDelta().Y));
    Vertical ? WidgetTree::SetY(row, -middle) : WidgetTree::SetX(row, middle);
  }
}

void VirtualListView::UpdateEdges() {
  bool atStart = Offset <= Margin, atEnd = Offset >= MaxOffset() - Margin;
  if (atStart == AtStart && atEnd == AtEnd) return;
  // Stored before the event is sent, because the event itself carries no data.
  AtStart = atStart;
  AtEnd = atEnd;
  Tell(ListEdgeEvent());
}

Ref<RectTransform> VirtualListView::RowAt(int index) const {
  return RealisedRange.Contains(index) ? WidgetTree::RectOf(content->GetChild(index - RealisedRange.Start)) : nullptr;
}

Ref<VirtualListRow> VirtualListView::FrameAt(int index) const {
  auto row = RowAt(index);
  return row ? row->GetComponent<VirtualListRow>() : nullptr;
}

Ref<RectTransform> VirtualListView::RowContentAt(int index) const {
  auto row = FrameAt(index);
  return row ? row->ContentChild() : nullptr;
}

void VirtualListView::SetRowContent(int index, const Ref<Transform>& rowContent) {
  Trace("List: row {0} filled", index);
  if (auto row = FrameAt(index)) row->SetContent(rowContent);
}

// The first row stops where the last page is full: 10 items with 3 per viewport allow at most 7.
// The lower bound is applied last, so a list shorter than the viewport gives 0.
void VirtualListView::ClampFirstRow() { firstRow = std::max(std::min(firstRow, ItemCount - RowsPerViewport), 0); }

void VirtualListView::AimAtFirstRow() {
  targetOffset = Pitch() * firstRow;
  // `Offset` is pulled in together with the target, so a list that has shrunk does not scroll back
  // from beyond its end.
  if (targetOffset > MaxOffset()) {
    targetOffset = MaxOffset();
    Offset = std::min(Offset, targetOffset);
  }
  if (targetOffset < 0) {
    targetOffset = 0;
    Offset = std::max(Offset, 0.0f);
  }
  needsRebuild = true;  // rebuild even if the offset has reached its target already
}

void VirtualListView::ScrollByRows(int rows) {
  firstRow += rows;
  ClampFirstRow();
  AimAtFirstRow();
}

void VirtualListView::OnScroll(PointerEventData* data) {
  if (!InputLocked) ScrollByRows(data->ScrollDelta.Y > 0 ? -1 : +1);
}

void VirtualListView::OnBeginDrag(PointerEventData*) {
  if (InputLocked) return;
  // Stops a scroll that is still running, so that the rows stay under the pointer.
  targetOffset = Offset;
  dragging = true;
}

void VirtualListView::OnDrag(PointerEventData* data) {
  if (InputLocked) return;
  // Converts screen pixels to list units. At a scale of 2, dragging up by 20 pixels gives -10,
  // which raises the offset by 10. The target moves along, so nothing is animated during the drag.
  float way = (Vertical ? -data->Delta.Y : data->Delta.X) / canvas->ScaleFactor;
  lastDragTowardStart = way >= 0;
  Offset = targetOffset = std::max(std::min(Offset - way, MaxOffset()), 0.0f);
}

void VirtualListView::OnEndDrag(PointerEventData*) {
  if (InputLocked) return;
  dragging = false;
  // Settles on a whole row in the direction of the last movement. With a pitch of 100 and an
  // offset of 250, the list goes back to row 2 or on to row 3.
  firstRow = IndexAt(Offset) + (lastDragTowardStart ? 0 : 1);
  AimAtFirstRow();
}

static Ref<GameObject> SelectedControl() {
  const Ref<EventSystem> system = EventSystem::Current();
  return system ? system->CurrentSelectedGameObject() : nullptr;
}

bool VirtualListView::HasFocus() const {
  const Ref<GameObject> selected = SelectedControl();
  return selected && selected->GetTransform()->IsChildOf(content);
}

static int StepOf(MoveDirection direction, bool isVertical) {
  if (direction == (isVertical ? MoveDirection::Down : MoveDirection::Right)) return +1;
  return direction == (isVertical ? MoveDirection::Up : MoveDirection::Left) ? -1 : 0;
}

bool VirtualListView::TakeMove(MoveDirection direction) {
  const int step = StepOf(direction, Vertical), target = SelectedIndex + step;
  if (step == 0 || target < 0 || target >= ItemCount || !PointerReach::Includes(*GetGameObject())) return false;
  // While a move is still under way the key is accepted but has no effect, so moves do not pile
  // up.
  if (!navigating) StartCoroutine(MoveSelectionBy(step));
  return true;
}

/// Moves the selection with the arrow keys while no control is selected. A list behind a window ignores the keys.
void VirtualListView::OnGUI() {
  if (GuiEvent::Current()->Type != EventType::KeyDown || navigating || TextFocus::IsEditingText()) return;
  const float axis = Vertical ? -Input::GetAxis(InputNames::Names[1]) : InputNames::Axis0();
  if (axis == 0 || SelectedControl() || !PointerReach::Includes(*GetGameObject())) return;
  StartCoroutine(MoveSelectionBy(axis > 0 ? +1 : -1));
}

Routine VirtualListView::MoveSelectionBy(int direction) {
  const int target = SelectedIndex + direction;
  if (target < 0 || target >= ItemCount) co_return;
  navigating = true;
  // Read before scrolling, which can destroy the row that has the focus.
  const bool hadFocus = HasFocus();
  if (!RowAt(target)) ScrollByRows(direction);
  for (float waited = 0; !RowAt(target) && waited <= Patience; waited += Time::DeltaTime()) co_await EndOfFrame();
  if (RowAt(target)) {
    for (float waited = 0; !RowContentAt(target) && waited <= Patience; waited += Time::DeltaTime()) {
      co_await EndOfFrame();
    }
  }
  navigating = false;
  // The waits can run out or the row can vanish in the meantime; the selection then stays where it
  // was.
  if (!RowContentAt(target)) co_return;
  const Ref<VirtualListRow> row = FrameAt(target);
  row->SelectAndNotify(true);
  const auto control = row->GetComponent<Selectable>();
  if (hadFocus && control) control->Select();
}

void VirtualListView::OnRowSelected(const Ref<VirtualListRow>& row) {
  SelectRow(row);
  RefreshSelection();
}

void VirtualListView::SelectRow(const Ref<VirtualListRow>& row) {
  // The sibling index counts from the first realised item: with a start of 4, child 2 is item 6.
  int old = std::exchange(SelectedIndex, RealisedRange.Start + row->GetTransform()->GetSiblingIndex());
  Trace("List: selection moved from item {0} to item {1}", old, SelectedIndex);
  // Deselecting comes first, so that a row that was already selected ends up selected. The old row
  // may have scrolled away and have no frame.
  if (auto frame = FrameAt(old)) frame->Deselect();
  row->Select();
}

void VirtualListView::RefreshIfSelected(int index) {
  if (index == SelectedIndex) RefreshSelection();
}

// Only the entity is let go. `SelectedIndex` stays, so `RefreshIfSelected` can restore the
// selection once the row is filled again.
void VirtualListView::ForgetRowContent(int index) {
  Trace("List: row {0} emptied", index);
  if (index == SelectedIndex) ReleaseSelection();
}

void VirtualListView::RefreshSelection() {
  Trace("List: checking the entity of the selected item {0}", SelectedIndex);
  auto rowContent = RowContentAt(SelectedIndex);
  auto holder = rowContent ? rowContent->GetComponent<EntityBehaviour>() : nullptr;
  auto entity = holder ? holder->Entity : nullptr;
  // An unchanged entity keeps its component, instead of having it removed and added again.
  if (entity == SelectedEntity) return;
  ReleaseSelection();
  if (!entity) return;
  SelectedEntity = entity;
  Trace("List: {0} selected", entity);
  // The component can still be there from an earlier selection if the entity has a
  // `SelectionKeeperComponent`.
  entity->AddComponentIfAbsent<ListSelectedComponent>();
}

void VirtualListView::ReleaseSelection() {
  // The field is cleared even if the entity is dead or keeps its component, so the list never
  // holds on to it.
  auto entity = std::exchange(SelectedEntity, nullptr);
  if (!entity || !entity->IsAlive()) return;
  Trace("List: {0} deselected", entity);
  if (!entity->HasComponentOf<SelectionKeeperComponent>()) entity->RemoveComponentIfPresent<ListSelectedComponent>();
}

}  // namespace game
