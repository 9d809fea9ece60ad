/*
 * Lays out a long scrolled list with objects for the visible rows only. UpdateContentSize computes
 * the full height from the models and clears laidOutAt, and the next LateUpdate then calls Layout,
 * which also runs after scrolling or a change of width. Layout walks the options from the top and
 * takes row and caption objects from pools. Both methods have to add up heights and gaps in the
 * same way, or the end of the list could not be reached.
 */
#include "menus/store/store_list_layout.h"

#include "ui/building/ui_ext.h"

namespace game {

namespace {

const LabeledOptionListModel* CaptionsOf(const RowKind& kind) {
  return dynamic_cast<const LabeledOptionListModel*>(&*kind.Model);
}

/// Hands out the objects of a pool, and creates more if needed. The destructor hides unused objects.
template <class T>
class Taker {
 public:
  explicit Taker(std::vector<Ref<T>>& pool) : pool(pool) {}
  // Runs when the block of the Taker ends, also after a break, so objects left over from a longer
  // layout disappear.
  ~Taker() {
    for (; taken < pool.size(); ++taken) UiExt::SetActive(*pool[taken], false);
  }
  T& Next(const std::function<Ref<T>()>& create) {
    if (taken == pool.size()) pool.push_back(create());
    UiExt::SetActive(*pool[taken], true);
    return *pool[taken++];
  }

 private:
  std::vector<Ref<T>>& pool;
  std::size_t taken = 0;
};

}  // namespace

void StoreListLayout::OnEnable() {
  for (const RowKind& kind : Kinds) kind.Model->Changed.AddListener(this, &StoreListLayout::UpdateContentSize);
  Content()->SetAnchoredPosition({0, 0});
  UpdateContentSize();
}

void StoreListLayout::OnDisable() {
  // Walks the same Kinds as OnEnable, so the list must not change while the object is enabled, or
  // a removed model would keep its listener.
  for (const RowKind& kind : Kinds) kind.Model->Changed.RemoveListener(this, &StoreListLayout::UpdateContentSize);
}

void StoreListLayout::LateUpdate() {
  // An empty laidOutAt differs from any offset, so a reset forces a layout even without scrolling.
  if (laidOutAt != ScrollOffset() || laidOutWidth != Viewport->Rect().Width) Layout();
}

void StoreListLayout::UpdateContentSize() {
  // Each row adds a gap, but the last one needs none. Three rows of 100 with gaps of 10 give -10 +
  // 330 = 320, and a caption makes it 520. An empty list gives -10, which is raised to 0 below.
  int total = -Spacing;
  for (const RowKind& kind : Kinds) {
    total += (kind.Height + Spacing) * static_cast<int>(kind.Model->Options().size());
    if (const auto* captions = CaptionsOf(kind)) total += CaptionHeight * captions->LabeledCount();
  }
  const float height = static_cast<float>(std::max(total, 0));
  Content()->SetSizeWithCurrentAnchors(RectTransform::Axis::Horizontal, Viewport->Rect().Width - 1);
  Content()->SetSizeWithCurrentAnchors(RectTransform::Axis::Vertical, height);
  // After the list has shrunk, the old offset may lie past its end. With a height of 320 and a
  // viewport of 200, an offset of 400 becomes 120.
  if (ScrollOffset() > height) Content()->SetAnchoredPosition({0, std::max(0.0f, height - Viewport->Rect().Height)});
  laidOutAt.reset();
}

void StoreListLayout::ScrollTo(float offset) {
  const float last = std::max(0.0f, Content()->Rect().Height - Viewport->Rect().Height);
  Content()->SetAnchoredPosition({0, std::min(offset, last)});
}

void StoreListLayout::Layout() {
  laidOutAt = ScrollOffset();
  laidOutWidth = Viewport->Rect().Width;
  Taker freeHeaders(headers);
  int top = 0;
  for (std::size_t i = 0; i < Kinds.size(); ++i) {
    const RowKind& kind = Kinds[i];
    const LabeledOptionListModel* captions = CaptionsOf(kind);
    // Each kind has its own pool because its rows contain that kind's prefab. Captions look alike,
    // so all kinds share one pool for them.
    Taker freeRows(pools[i]);
    for (const Boxed& option : kind.Model->Options()) {
      // Leaves only this kind. Later kinds stop at their first option, since top no longer
      // changes, and their Takers hide their rows.
      if (static_cast<float>(top) > VisibleBottom()) break;
      const bool hasCaption = captions && captions->HasLabel(option);
      const int bottom = top + kind.Height + (hasCaption ? CaptionHeight : 0);
      if (static_cast<float>(bottom) >= ScrollOffset()) {  // a row stays until its caption has left the viewport
        VirtualListRow& row = freeRows.Next([&] { return CreateRow(kind); });
        Place(row, top, kind.Height);
        // A reused row may still show another option, so its data and selection are set again in
        // each layout.
        row.SetData(option);
        kind.Model->IsSelected(option) ? row.Select() : row.Deselect();
        if (hasCaption) {
          Text& header = freeHeaders.Next([&] { return Instantiate(CaptionPrefab, GetTransform()); });
          header.SetContent(captions->LabelOf(option));
          Place(header, top + kind.Height, CaptionHeight);
        }
      }
      top = bottom + Spacing;
    }
  }
}

Ref<VirtualListRow> StoreListLayout::CreateRow(const RowKind& kind) const {
  const Ref<VirtualListRow> row = Instantiate(RowPrefab, GetTransform());
  row->SetContent(Instantiate(kind.ContentPrefab));
  return row;
}

void StoreListLayout::Place(const Component& part, int top, int height) const {
  RectTransform& place = *part.GetComponent<RectTransform>();
  place.SetAnchorMin({0, 1});
  place.SetAnchorMax({0, 1});
  place.SetPivot({0, 1});
  // Offsets count downwards but y grows upwards, so a top of 310 becomes -310.
  place.SetAnchoredPosition({0, static_cast<float>(-top)});
  place.SetSizeDelta({Viewport->Rect().Width, static_cast<float>(height)});
}

}  // namespace game
