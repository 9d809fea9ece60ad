#pragma once

#include "framework/framework.h"
#include "platform/ui/scroll_rect.h"

namespace platform {
class Animator;
class Controller;
}  // namespace platform

namespace game {

class RecyclingScrollList;

/// Shows one item of a RecyclingScrollList.
class RecyclingCell : public Behaviour {
 public:
  static constexpr std::string_view RemovingFlag = "Removing", VariantFlag = "RemovalVariant";

  float MoveSpeed = 600;  // units per second
  FIELDS(Behaviour, MoveSpeed)
  EngineEvent<Ref<RecyclingCell>> Removed;
  int Index = 0;
  bool Released = false;  // the item was removed, and the cell fades out
  bool Moving = false;
  Ref<RecyclingScrollList> Owner;
  Vector2 Target;

  static Controller Clips();  // fades the CanvasGroup out when the cell is removed

  void SetIndex(int index);
  void SnapToTarget();
  void StartMoving() { Moving = true; }
  void PlayRemoval(bool variant);
  void OnRemovalFinished() { Removed.Invoke(this); }
  void OnHidden();

  void Awake() override;
  void Update() override;
  void OnDisable() override { OnHidden(); }

 private:
  Ref<RectTransform> rect;
  Ref<Animator> animator;
};

/// Scrolls through cells of equal height. Only items inside the viewport have a cell.
class RecyclingScrollList : public ScrollRect {
 public:
  Ref<RecyclingCell> CellPrefab;
  float Spacing = 0, CellHeight = 50;
  FIELDS(ScrollRect, CellPrefab, Spacing, CellHeight)
  std::vector<Ref<RecyclingCell>> Cells;  // active cells, and inactive cells for reuse
  std::vector<int> ShownIndices;          // ascending; can be larger than the last item's index

  virtual int ItemCount() const { return 0; }
  virtual void ShowCell(int index) {}  // overrides call AcquireCell and fill the cell

  Ref<RecyclingCell> AcquireCell(int index);  // null if there is no item with this index
  void ReleaseCell(int index, bool variant);  // for a removed item; the following cells move up
  Ref<RecyclingCell> FindCell(int index) const;
  void Clear();
  Vector2 PositionFor(int index) const { return {0, -(index * CellHeight + index * Spacing)}; }

  void OnScroll(PointerEventData* data) override;  // scrolls by one cell
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  std::vector<int> VisibleIndices() const;
  Ref<RecyclingCell> TakeCell();
  void OnCellRemoved(const Ref<RecyclingCell>& cell);
};

}  // namespace game
