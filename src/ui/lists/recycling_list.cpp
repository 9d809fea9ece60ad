/*
 * Shows a long list with a few cells that are reused while it scrolls. Each `LateUpdate` compares
 * the indices in view with `ShownIndices`, calls `ShowCell` for new ones and deactivates the cells
 * that have left, which `TakeCell` can then hand out again. Removing an item takes another path:
 * `ReleaseCell` withdraws the cell from reuse, renumbers its followers and starts the fade, and
 * the `Removed` event then destroys the cell and lets the others slide up.
 */
#include "ui/lists/recycling_list.h"

#include <algorithm>

#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "ui/animation/clips.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"

namespace game {
namespace {

bool Lists(const std::vector<int>& indices, int index) { return std::ranges::find(indices, index) != indices.end(); }

}  // namespace

Controller RecyclingCell::Clips() {
  Controller clips;
  clips.State("Rest");
  clips.State("Leaving", 0.2f)
      .When(RemovingFlag)
      .Write(&CanvasGroup::Alpha, 1, 0)
      .AtEnd(&RecyclingCell::OnRemovalFinished);
  return clips;
}

void RecyclingCell::Awake() {
  // Anchors and pivot at the upper left make the anchored position equal to what `PositionFor`
  // returns: 0 for the first cell and negative below it.
  rect = WidgetTree::RectOf(GetGameObject());
  rect->SetAnchorMin({0, 1});
  rect->SetAnchorMax({0, 1});
  rect->SetPivot({0, 1});
  Owner = GetComponentInParent<RecyclingScrollList>();
  animator = GetComponent<Animator>();
}

void RecyclingCell::SetIndex(int index) {
  Index = index;
  Target = Owner->PositionFor(index);
}

void RecyclingCell::SnapToTarget() { rect->SetAnchoredPosition(Target); }

void RecyclingCell::Update() {
  if (!Moving) return;
  Vector2 place = rect->AnchoredPosition();
  float distance = Vector2::Distance(place, Target);
  Moving = distance > 0.1f;
  // Dividing by the distance gives a constant speed: at 100 units, 0.02 s and speed 600 the
  // fraction is 0.12, which is 12 units. The threshold above also keeps the divisor away from
  // zero.
  if (Moving) rect->SetAnchoredPosition(Vector2::Lerp(place, Target, Time::DeltaTime() / distance * MoveSpeed));
}

void RecyclingCell::PlayRemoval(bool variant) {
  // No animation can run here, so nothing else would report the end of the removal.
  if (!GetGameObject()->ActiveInHierarchy() || !animator) return OnRemovalFinished();
  animator->SetBool(VariantFlag, variant);
  animator->SetBool(RemovingFlag, true);
}

// Also ends a removal that is cut short by deactivation. Clearing the flags lets a reused cell
// start at rest.
void RecyclingCell::OnHidden() {
  if (animator) {
    animator->SetBool(ShownFlag, false);
    animator->SetBool(RemovingFlag, false);
  }
  Removed.Invoke(this);
}

Ref<RecyclingCell> RecyclingScrollList::TakeCell() {
  auto free = std::ranges::find_if(Cells, [](auto& cell) { return cell && !cell->GetGameObject()->ActiveSelf(); });
  auto cell = free != Cells.end() ? *free : Cells.emplace_back(Instantiate(CellPrefab, Content));
  UiExt::SetActive(cell, true);
  return cell;
}

Ref<RecyclingCell> RecyclingScrollList::AcquireCell(int index) {
  if (index < 0 || index >= ItemCount()) return nullptr;
  auto cell = TakeCell();
  cell->SetIndex(index);
  // Without this, a reused cell would still stand at the place of its previous item.
  cell->SnapToTarget();
  return cell;
}

Ref<RecyclingCell> RecyclingScrollList::FindCell(int index) const {
  for (auto& cell : Content->GetComponentsInChildren<RecyclingCell>()) {
    // A fading cell keeps its old index while its follower takes over the same number, so released
    // cells must be skipped.
    if (cell->Index == index && !cell->Released) return cell;
  }
  return nullptr;
}

void RecyclingScrollList::ReleaseCell(int index, bool variant) {
  auto cell = Lists(ShownIndices, index) ? FindCell(index) : nullptr;
  if (cell) {
    // Outside `Cells` the fading cell can be neither reused nor told to move.
    std::erase(Cells, cell);
    cell->Released = true;
    cell->Removed.AddListener(this, &RecyclingScrollList::OnCellRemoved);
    std::erase(ShownIndices, index);
  }
  // If 3, 4, 5 and 6 are shown and 4 is removed, 5 and 6 become 4 and 5. Index 6 is then unlisted,
  // so the next `LateUpdate` asks for it. Entries without a cell keep their number.
  for (int& shown : ShownIndices) {
    const auto follower = shown > index ? FindCell(shown) : nullptr;
    if (!follower) continue;
    follower->SetIndex(--shown);
    if (!cell) follower->SnapToTarget();  // the removed item was not visible, so there is no fade-out to wait for
  }
  // Must come last: the removal can finish within this call, and the followers need their new
  // targets before they start to move.
  if (cell) cell->PlayRemoval(variant);
}

void RecyclingScrollList::OnCellRemoved(const Ref<RecyclingCell>& cell) {
  // Destroying the cell disables it, which invokes `Removed` again, so the list stops listening
  // first.
  cell->Removed.RemoveListener(this, &RecyclingScrollList::OnCellRemoved);
  Destroy(cell->GetGameObject());
  for (auto& other : Cells) {
    if (other) other->StartMoving();
  }
}

void RecyclingScrollList::OnScroll(PointerEventData* data) {
  WidgetTree::ScrollByWheel(*this, data, CellHeight + Spacing);
}

void RecyclingScrollList::Clear() {
  for (auto& cell : Cells) {
    if (cell) UiExt::SetActive(cell, false);
  }
  // With no index listed, the next `LateUpdate` calls `ShowCell` for everything in view.
  ShownIndices.clear();
  Content->SetAnchoredPosition({});
}

std::vector<int> RecyclingScrollList::VisibleIndices() const {
  const float pitch = CellHeight + Spacing;
  std::vector<int> indices;
  if (!(pitch > 0)) return indices;
  // The extra 1 covers a row that is cut off at both ends of the viewport. With a pitch of 50, a
  // height of 220 and a scroll of 120, the count is 5.4, so six indices are taken, 2 to 7. Some
  // may lie past the last item; `AcquireCell` returns null for those.
  float count = (Viewport ? Viewport : GetRectTransform())->Rect().Height / pitch + 1;
  int first = TruncToInt32(Content->AnchoredPosition().Y / pitch);
  for (int taken = 0; static_cast<float>(taken) < count; ++taken) indices.push_back(first + taken);
  return indices;
}

void RecyclingScrollList::LateUpdate() {
  auto visible = VisibleIndices();
  for (int index : visible) {
    if (!Lists(ShownIndices, index)) ShowCell(index);
  }
  for (int index : ShownIndices) {
    if (Lists(visible, index)) continue;
    if (auto cell = FindCell(index)) UiExt::SetActive(cell, false);
  }
  ShownIndices = std::move(visible);
  float height = ItemCount() * (CellHeight + Spacing);
  if (Content->Rect().Height != height) WidgetTree::SetHeight(Content, height);
}

void RecyclingScrollList::OnDestroy() {
  ScrollRect::OnDestroy();
  for (auto& cell : std::exchange(Cells, {})) {
    if (cell) Destroy(cell->GetGameObject());
  }
}

}  // namespace game
