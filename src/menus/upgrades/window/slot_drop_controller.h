#pragma once

#include "framework/entity.h"
#include "ui/input/drag_and_drop.h"

namespace game {

class UpgradableItemList;
class UpgradableItemRow;
class WindowTriple;

struct SlotMove {
  Ref<DropSlot> From, To;
  Ref<DragItem> Item;
  bool operator==(const SlotMove&) const = default;
};

/// Handles drops between the list of modules and the slots of the upgrade window.
class SlotDropController : public Behaviour, public ISlotDropHandler {
 public:
  static constexpr float GhostDepthOffset = -7;
  static constexpr std::string_view GhostStateParameter = "State", CardDropFlag = "FromCard";

  Ref<WindowTriple> PanelA, PanelB;  // `PanelA` has the slots of the weapon, `PanelB` the slots of the hull
  Ref<UpgradableItemList> List;
  Ref<GameObject> DragOverlay;
  FIELDS(Behaviour, PanelA, PanelB, List, DragOverlay)
  static Ref<GameObject> BuildOverlay(GameObject& window);

  SlotMove PendingMove;                                 // handled in the next frame
  EngineEvent<const SlotMove&, const SlotMove&> Moved;  // moves of the dragged item and of the item that it replaced

  static bool HasEquipmentSlot(const Ref<GameObject>& object);
  static bool IsInOriginSlot(const Component& component);

  void RegisterSlots();  // call this again when the list has new rows
  void ResolveDrop(const Ref<DropSlot>& fromSlot, const Ref<DropSlot>& toSlot, const Ref<DragItem>& item);
  void CommitPending();
  void CancelDrag();
  void CancelDragOf(EntityId module);  // id of the module on the market

  void HandleDrop(const Ref<DropSlot>& fromSlot, const Ref<DropSlot>& toSlot, const Ref<DragItem>& item) override {
    ResolveDrop(fromSlot, toSlot, item);
  }
  void Awake() override { RegisterSlots(); }
  void OnEnable() override;
  void Update() override { CommitPending(); }
  void OnDisable() override;
  void OnDestroy() override { CancelDrag(); }

 private:
  std::vector<Ref<UpgradableItemRow>> Cards() const;
  void OnDragStarted();
  void OnDragEnded();
  void HighlightTargets();
  static void RaiseGhost(float depth);

  bool startedFromCard = false;
};

}  // namespace game
