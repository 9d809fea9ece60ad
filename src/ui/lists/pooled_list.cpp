/*
 * Builds list rows from prefab parts, recycles them and stacks them below a header. `Acquire`
 * takes a row from the pool or creates one, `SetUp` gives it its colour, slot and parts, and
 * `Release` empties it and puts it back, or destroys it if nothing was prewarmed. These calls only
 * set flags through `MarkDirty`; `Update` does the placing later, so several changes in a frame
 * cost one layout. A row finds its list through its transform's parent.
 */
#include "ui/lists/pooled_list.h"

#include "framework/scene/entity_behaviour.h"
#include "platform/animation/animator.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/layout_element.h"
#include "platform/ui/text.h"
#include "services/scene/scene_object_util.h"
#include "ui/building/component_util.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"
#include "ui/lists/prefab_strip.h"

namespace game {

Ref<GameObject> PooledItemView::MakeSubView(const Ref<GameObject>& prefab) {
  auto& subView = SubViews[prefab];  // a reused row already has this part
  if (!subView) subView = Instantiate(prefab, Container);
  return subView;
}

void PooledItemView::Init(const std::vector<Ref<GameObject>>& prefabs) {
  for (auto& prefab : prefabs) MakeSubView(prefab);
  SortSubViews();
}

// Hands the row's entity to the part, but only if the part's holder has none yet, so a part that
// is already attached keeps its entity. The row's own entity must be attached before this call.
void PooledItemView::AddSubView(const Ref<GameObject>& prefab) {
  auto holder = MakeSubView(prefab)->GetComponent<EntityBehaviour>();
  auto own = GetComponent<EntityBehaviour>();
  if (holder && !holder->Entity && own && own->Entity) holder->AttachEntity(*own->Entity);
  SortSubViews();
}

void PooledItemView::RemoveSubView(const Ref<GameObject>& prefab) {
  Destroy(SubViews.At(prefab));
  SubViews.Remove(prefab);
}

void PooledItemView::SortSubViews() {
  std::vector<Ref<PooledSubView>> parts;
  for (auto& [prefab, subView] : SubViews) {
    if (auto part = subView->GetComponent<PooledSubView>()) parts.push_back(part);
  }
  // In ascending order, because a move shifts the parts behind it.
  SafeSort(parts, [](auto& a, auto& b) { return a->Place < b->Place; });
  for (auto& part : parts) part->GetTransform()->SetSiblingIndex(part->Place);
}

// A slot doubles as the sibling index, so slot 1 leaves sibling index 0 to a header. The row must
// already be a direct child of the list, because the list is marked through the parent.
void PooledItemView::SetIndex(int index) {
  Index = index;
  IndexText->SetContent(index != 0 ? FormatNumber(index) : "");
  index != 0 ? GetTransform()->SetSiblingIndex(index) : GetTransform()->SetAsLastSibling();
  MarkParentDirty();
}

void PooledItemView::HideIndexText() { UiExt::SetActive(IndexText, false); }
void PooledItemView::SetColour(const Color& colour) { TintGraphic->SetColor(colour); }

void PooledItemView::Dim() {
  if (!canvasGroup) canvasGroup = ComponentUtil::GetOrAddOn<CanvasGroup>(this);
  canvasGroup->Alpha = 0.4f;
}

void PooledItemView::Undim() {
  if (canvasGroup) canvasGroup->Alpha = 1;
}

void PooledItemView::MarkParentDirty() { GetTransform()->Parent()->GetComponent<PooledChildList>()->MarkDirty(); }

void PooledChildList::SetHeight(const Component& component, float height) {
  WidgetTree::SetHeight(WidgetTree::RectOf(component.GetGameObject()), height);
  if (auto element = component.GetComponent<LayoutElement>()) element->SetPreferredHeight(height);
}

// The prefabs are remembered so that rows created after the pool has run dry start with the same
// parts. From here on `Release` keeps rows instead of destroying them.
void PooledChildList::Prewarm(int count, const std::vector<Ref<GameObject>>& prefabs) {
  for (int i = 0; i < count; ++i) {
    auto view = Instantiate(ItemPrefab);
    view->Init(prefabs);
    UiExt::SetActive(view, false);
    pool.push_back(view);
  }
  initPrefabs = prefabs;
  pooling = true;
}

Ref<PooledItemView> PooledChildList::Acquire() {
  MarkDirty();
  if (pool.empty()) {
    auto view = Instantiate(ItemPrefab, GetTransform());
    view->Init(initPrefabs);
    return view;
  }
  auto view = pool.back();
  pool.pop_back();
  view->GetTransform()->SetParent(GetTransform(), false);
  view->GetTransform()->SetLocalScale(Vector3::One);
  UiExt::SetActive(view, true);
  return view;
}

void PooledChildList::Release(const Ref<PooledItemView>& view) {
  MarkDirty();
  // Destroyed at once, so that the next `Relayout` no longer counts the row among the children.
  if (!pooling) return DestroyImmediate(view->GetGameObject());
  pool.push_back(view);
  // The parts stay on the row for reuse. Their entities must go, because `AddSubView` skips a part
  // that still has one.
  for (auto& [prefab, subView] : view->SubViews) {
    if (auto holder = subView->GetComponent<EntityBehaviour>()) holder->DetachEntity();
  }
  view->Index = 0;  // resets slot and look for the next entity
  view->Undim();
  UiExt::SetActive(view, false);
  // `Relayout` walks the list's children, so a pooled row must not remain one of them.
  view->GetTransform()->SetParent(nullptr, false);
}

// Discards the rows in use instead of pooling them, and destroys the pooled ones too. `pooling`
// stays set, so rows released later are kept again.
void PooledChildList::ReleaseAll() {
  for (auto& child : GetTransform()->Children()) {
    if (child != KeepChild) SceneObjectUtil::Discard(child->GetGameObject());
  }
  SetHeight(*this, 0);
  ClearPool();
}

void PooledChildList::ClearPool() {
  for (auto& view : std::exchange(pool, {})) {
    if (view) Destroy(view->GetGameObject());
  }
}

void PooledChildList::Update() {
  auto animator = GetComponent<Animator>();
  // The request stays pending until the animator's flag is set. The strip's rebuild below does not
  // wait for it.
  if (relayoutPending && (!animator || animator->GetBool(LayoutFlag))) {
    Relayout();
    relayoutPending = false;
  }
  if (!std::exchange(rebuildPending, false)) return;
  if (auto strip = GetComponent<PrefabStrip>()) strip->RequestRebuild();
}

// With a height of 66 and a spacing of 5 the pitch is 71: slot 1 lies at -71, which leaves the top
// to the header. Slots are counted rather than read, so they must run from 1 without gaps. After
// two rows with slots, the first row without one goes to -213, and the height becomes 71 * 3 + 66
// = 279.
void PooledChildList::Relayout() {
  const float pitch = RowHeight + Spacing;
  int slots = 0;
  std::vector<Ref<RectTransform>> free;
  for (auto& child : GetTransform()->Children()) {
    auto rect = WidgetTree::RectOf(child);
    auto view = child->GetComponent<PooledItemView>();
    if (!view) {
      LayoutRebuilder::MarkLayoutForRebuild(rect);
    } else if (view->Index != 0) {
      WidgetTree::SetY(rect, -pitch * view->Index);
      ++slots;
    } else {
      free.push_back(rect);
    }
  }
  for (auto& rect : free) WidgetTree::SetY(rect, -pitch * ++slots);
  SetHeight(*this, pitch * slots + RowHeight);
}

// Call this after `Acquire` and after attaching the row's entity: `SetIndex` needs the parent, and
// `AddSubView` passes the entity on.
void PooledListBinding::SetUp(PooledItemView& view) const {
  view.SetColour(Colour);
  view.SetIndex(0);
  for (auto& prefab : SubViewPrefabs) view.AddSubView(prefab);
}

}  // namespace game
