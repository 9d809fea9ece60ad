#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/engine_event.h"
#include "platform/core/per_run.h"
#include "platform/ui/event_handlers.h"

namespace game {

class DropSlot;

/// Represents an item in a slot. A dragged item stays in its slot, and a copy of its icon follows the pointer.
///
/// The first child is the icon. The icon needs a CanvasGroup, and its second child is a decoration.
class DragItem : public Behaviour, public IBeginDragHandler, public IDragHandler, public IEndDragHandler {
 public:
  using DragEvent = EngineEvent<Ref<DragItem>, PointerEventData*>;  // the data is null if code ended the drag

  // The current drag; there is at most one.
  static PerRun<Ref<DragItem>> Source;
  static PerRun<Ref<GameObject>> Ghost;
  static PerRun<Ref<DropSlot>> OriginSlot;
  static PerRun<DragEvent> DragStarted, DragEnded;

  FIELDS(Behaviour)

  static Ref<GameObject> CreateGhost(const Component& source, const Ref<GameObject>& original);
  void SetIconVisible(bool visible);

  void OnBeginDrag(PointerEventData* data) override;
  void OnDrag(PointerEventData* data) override;
  void OnEndDrag(PointerEventData* data) override;
  void Awake() override;
  void OnDisable() override;  // ends the drag of this item

 private:
  Ref<GameObject> icon;
};

/// Decides what happens when the player drops an item on a slot.
struct ISlotDropHandler {
  virtual void HandleDrop(const Ref<DropSlot>& fromSlot, const Ref<DropSlot>& toSlot, const Ref<DragItem>& item) = 0;

 protected:
  ~ISlotDropHandler() = default;
};

/// Sent by a slot to the objects above it.
struct ItemPlaced {
  Ref<DragItem> Item;  // null if the slot was emptied
};

/// Holds an item. A disabled slot ignores drops.
class DropSlot : public Behaviour, public IDropHandler {
 public:
  Ref<ISlotDropHandler> DropHandler;
  FIELDS(Behaviour, DropHandler)

  Ref<DragItem> Item() const { return GetComponentInChildren<DragItem>(); }
  void Place(const Ref<DragItem>& item);
  void PlaceSwapping(const Ref<DropSlot>& other, const Ref<DragItem>& item);  // moves the previous item to `other`
  void Clear();
  void TryHandleDrop();

  void OnDrop(PointerEventData*) override { TryHandleDrop(); }
};

}  // namespace game
