#pragma once

#include "framework/entity.h"
#include "platform/core/behaviour.h"
#include "platform/ui/event_handlers.h"

namespace platform {
class RectTransform;
}

namespace game {

class ItemTileView;
class ItemViewModel;

/// Shows items as a strip of tiles, and moves the selected tile to the middle.
class SnapItemSelector : public Behaviour,
                         public IBeginDragHandler,
                         public IDragHandler,
                         public IEndDragHandler,
                         public IScrollHandler {
 public:
  Ref<RectTransform> Content;
  float ScrollInterval = 0.1f;  // seconds; the shortest time between two steps by scroll events
  Ref<ItemTileView> ViewPrefab;
  float MoveDuration = 0.2f;
  float WheelRepeatInterval = 0.1f;  // seconds; the shortest time between two steps by the wheel axis
  FIELDS(Behaviour, Content, ScrollInterval, ViewPrefab, MoveDuration, WheelRepeatInterval)
  std::vector<Ref<ItemTileView>> Views;
  int Count = 0;          // number of Views in use
  int SelectedIndex = 0;  // -1 without a selection
  bool Dragging = false;
  std::function<void(const Ref<ItemTileView>&)> SelectionChanged;  // called in LateUpdate

  /// Makes the object a selector with a row of tiles.
  static Ref<SnapItemSelector> Build(GameObject& object, const Ref<ItemTileView>& tile);

  void AddView();
  void SetItems(const std::vector<std::shared_ptr<ItemViewModel>>& items);  // clears the selection
  // Clears the selection; returns how many items are left.
  int RemoveEntity(EntityId marketItem);
  void SelectEntity(const std::shared_ptr<ItemViewModel>& item, bool snap);

  bool HasSelection() const { return SelectedIndex >= 0 && SelectedIndex < std::ssize(Views); }
  Ref<ItemTileView> SelectedView() const { return At(Views, SelectedIndex); }
  int NearestIndex() const;  // tile nearest to the middle; -1 without tiles

  void OnBeginDrag(PointerEventData* data) override;
  void OnDrag(PointerEventData* data) override;
  void OnEndDrag(PointerEventData* data) override;
  void OnScroll(PointerEventData* data) override;
  void LateUpdate() override;
  void OnDisable() override { Dragging = false; }

 private:
  float TileX(int index) const;
  void ClearSelection();
  void SelectNearest();
  void Step(bool forward);
  void ReportSelection();
  void FollowWheel();
  void MoveToSelected();

  int lastIndex = -1;  // index that SelectionChanged last reported
  float startX = 0, elapsed = 0, wheelTimer = 0, lastScrollTime = 0;
};

}  // namespace game
