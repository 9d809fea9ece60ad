#pragma once

#include "framework/framework.h"
#include "platform/core/behaviour.h"
#include "platform/core/engine_event.h"
#include "platform/core/per_run.h"
#include "platform/ui/event_handlers.h"

namespace game {

class DropSlot;

/// An item in a slot. It stays there while it is dragged: a copy of its icon follows the pointer.
///
/// The icon is its first child; that has a CanvasGroup, and a decoration as its second child.
class DragItem : public Behaviour, public IBeginDragHandler, public IDragHandler, public IEndDragHandler {
 public:
  using DragEvent = EngineEvent<Ref<DragItem>, PointerEventData*>;  // no data when code has ended the drag

  // Of the one drag that runs.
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
  void OnDisable() override;  // ends its drag

 private:
  Ref<GameObject> icon;
};

/// Decides what a drop moves.
struct ISlotDropHandler {
  virtual void HandleDrop(const Ref<DropSlot>& fromSlot, const Ref<DropSlot>& toSlot, const Ref<DragItem>& item) = 0;

 protected:
  ~ISlotDropHandler() = default;
};

/// From a slot to the objects above it.
struct ItemPlaced {
  Ref<DragItem> Item;  // may be none
};

/// A place for an item. While it is disabled it takes no drop.
class DropSlot : public Behaviour, public IDropHandler {
 public:
  Ref<ISlotDropHandler> DropHandler;
  FIELDS(Behaviour, DropHandler)

  Ref<DragItem> Item() const { return GetComponentInChildren<DragItem>(); }
  void Place(const Ref<DragItem>& item);
  void PlaceSwapping(const Ref<DropSlot>& other, const Ref<DragItem>& item);  // its own item goes to the other
  void Clear();
  void TryHandleDrop();

  void OnDrop(PointerEventData*) override { TryHandleDrop(); }
};

}  // namespace game
