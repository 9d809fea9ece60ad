/*
 * Moves items between slots by dragging a copy of their icon. OnBeginDrag fills the static state
 * of the drag, OnDrag moves the copy, and OnEndDrag removes it and clears the state. The item
 * itself is not moved by the drag: a slot passes the drop to its handler, which can call Place or
 * PlaceSwapping. TryHandleDrop reads the shared state, so it must run before the drag ends.
 */
#include "ui/input/drag_and_drop.h"

#include "platform/machine/input.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphic.h"
#include "ui/building/ui_ext.h"
#include "ui/building/widget_tree.h"

namespace game {
namespace {

PerRun<PointerButton> dragButton;  // button that started the current drag

/// Whether the event belongs to another drag. `data` is null if code ends the drag.
bool IsOtherDrag(const DragItem& item, const PointerEventData* data) {
  // Events of another mouse button are ignored during a drag. Null data skips that test, so code
  // can end a drag whichever button began it.
  return *DragItem::Source != &item || (data && data->Button != *dragButton);
}

/// Returns a canvas above the slot, because the slot can have its own canvas while it is raised.
Ref<Canvas> DragCanvas() {
  Ref<DropSlot> slot = *DragItem::OriginSlot;
  auto parent = slot ? slot->GetTransform()->Parent() : nullptr;
  return parent ? parent->GetComponentInParent<Canvas>() : nullptr;
}

}  // namespace

PerRun<Ref<DragItem>> DragItem::Source;
PerRun<Ref<GameObject>> DragItem::Ghost;
PerRun<Ref<DropSlot>> DragItem::OriginSlot;
PerRun<DragItem::DragEvent> DragItem::DragStarted, DragItem::DragEnded;

void DragItem::Awake() { icon = GetTransform()->GetChild(0)->GetGameObject(); }
// Does nothing unless this item is the one being dragged.
void DragItem::OnDisable() { OnEndDrag(nullptr); }

Ref<GameObject> DragItem::CreateGhost(const Component& source, const Ref<GameObject>& original) {
  auto ghost = Instantiate(original);
  ghost->Layer = source.GetGameObject()->Layer;
  const Rect size = WidgetTree::RectOf(original)->Rect();
  auto rect = WidgetTree::RectOf(ghost);
  // With both anchors at one point, the size delta is the size itself, so the copy keeps the
  // original's size under any parent.
  rect->SetAnchorMax({0.5f, 0.5f});
  rect->SetAnchorMin({0.5f, 0.5f});
  rect->SetPivot({0.5f, 0.5f});
  rect->SetAnchoredPosition({});
  rect->SetSizeDelta({size.Width, size.Height});
  // The copy is under the pointer. It must ignore the pointer, or the slot below would get no drop.
  for (auto& graphic : ghost->GetComponentsInChildren<Graphic>(true)) graphic->RaycastTarget = false;
  ghost->SetActive(true);
  return ghost;
}

void DragItem::SetIconVisible(bool visible) {
  icon->GetComponent<CanvasGroup>()->Alpha = visible ? 1 : 0;
  UiExt::SetActive(icon->GetTransform()->GetChild(1), visible);
}

void DragItem::OnBeginDrag(PointerEventData* data) {
  // A second drag cannot begin before the first has ended, and the right button never starts one.
  if (*Source || (data && data->Button == PointerButton::Right)) return;
  dragButton = data ? data->Button : PointerButton::Left;
  OriginSlot = GetComponentInParent<DropSlot>();
  Source = Ref<DragItem>(this);
  // The copy is made before the icon is hidden, or it would inherit the alpha of 0.
  Ghost = CreateGhost(*this, icon);
  if (auto canvas = DragCanvas()) (*Ghost)->GetTransform()->SetParent(canvas->GetTransform(), false);
  SetIconVisible(false);
  DragStarted->Invoke(this, data);
}

void DragItem::OnDrag(PointerEventData* data) {
  auto canvas = DragCanvas();
  if (IsOtherDrag(*this, data) || !*Ghost || !canvas) return;
  Vector3 pointer = Input::MousePosition();
  Vector2 place;
  // The pointer is in screen pixels, but the copy is placed in the coordinates of the canvas. If
  // the conversion fails, the copy stays where it was.
  if (RectTransformUtility::ScreenPointToLocalPointInRectangle(canvas->GetRectTransform(), {pointer.X, pointer.Y},
                                                               canvas->EventCamera(), place)) {
    WidgetTree::RectOf(*Ghost)->SetAnchoredPosition(place);
  }
}

void DragItem::OnEndDrag(PointerEventData* data) {
  if (IsOtherDrag(*this, data)) return;  // code may have ended the drag before the button was released
  // The state is cleared on leaving the method, so listeners of DragEnded can still read the
  // source and the origin slot.
  ScopeExit forget([] {
    Source = Ref<DragItem>();
    Ghost = Ref<GameObject>();
    OriginSlot = Ref<DropSlot>();
  });
  if (*Ghost) Destroy(*Ghost);
  SetIconVisible(true);
  DragEnded->Invoke(this, data);
}

void DropSlot::TryHandleDrop() {
  Ref<GameObject> ghost = *DragItem::Ghost;
  // Without an active copy there is no drag to finish, and a slot without a handler ignores the
  // drop.
  if (!ghost || !ghost->ActiveSelf() || !DropHandler) return;
  DropHandler->HandleDrop(*DragItem::OriginSlot, this, *DragItem::Source);
}

// Null moves nothing and does not remove a present item; it only tells the objects above that the
// slot is empty.
void DropSlot::Place(const Ref<DragItem>& item) {
  if (item) {
    item->GetTransform()->SetParent(GetTransform(), false);
    item->GetTransform()->SetLocalPosition({});
  }
  SendUpwards(ItemPlaced{item});
}

void DropSlot::PlaceSwapping(const Ref<DropSlot>& other, const Ref<DragItem>& item) {
  // The old item must be read before the new one is placed, because afterwards the slot can hold
  // both and Item could return either.
  auto previous = Item();
  Place(item);
  if (previous) other->Place(previous);
}

void DropSlot::Clear() {
  // Removes the items without sending ItemPlaced, so the objects above are not told.
  for (auto& item : GetComponentsInChildren<DragItem>()) Destroy(item->GetGameObject());
}

}  // namespace game
