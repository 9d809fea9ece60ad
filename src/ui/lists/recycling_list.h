#pragma once

#include "framework/framework.h"
#include "platform/ui/scroll_rect.h"

namespace platform {
class Animator;
class Controller;
}  // namespace platform

namespace game {

class RecyclingScrollList;

/// A cell of a recycling list.
class RecyclingCell : public Behaviour {
 public:
  static constexpr std::string_view RemovingFlag = "Removing", VariantFlag = "RemovalVariant";

  float MoveSpeed = 600;  // units per second
  FIELDS(Behaviour, MoveSpeed)
  EngineEvent<Ref<RecyclingCell>> Removed;
  int Index = 0;
  bool Released = false;  // it is on its way out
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

/// A scroll view of cells of one height, of which only those under the viewport are in use.
class RecyclingScrollList : public ScrollRect {
 public:
  Ref<RecyclingCell> CellPrefab;
  float Spacing = 0, CellHeight = 50;
  FIELDS(ScrollRect, CellPrefab, Spacing, CellHeight)
  std::vector<Ref<RecyclingCell>> Cells;  // in use or waiting
  std::vector<int> ShownIndices;          // ascending; not cut to the number of items

  virtual int ItemCount() const { return 0; }
  virtual void ShowCell(int index) {}  // calls AcquireCell, and fills what it gets

  Ref<RecyclingCell> AcquireCell(int index);  // none without such an item
  void ReleaseCell(int index, bool variant);  // its item is gone: the cells after it move up
  Ref<RecyclingCell> FindCell(int index) const;
  void Clear();
  Vector2 PositionFor(int index) const { return {0, -(index * CellHeight + index * Spacing)}; }

  void OnScroll(PointerEventData* data) override;  // by one cell
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  std::vector<int> VisibleIndices() const;
  Ref<RecyclingCell> TakeCell();
  void OnCellRemoved(const Ref<RecyclingCell>& cell);
};

}  // namespace game
