#pragma once

#include "framework/event.h"
#include "platform/ui/gui.h"
#include "platform/ui/move_capture.h"
#include "services/math/int_range.h"
#include "ui/lists/list_row.h"

namespace platform {
class Canvas;
}

namespace game {

class EntityBehaviour;

/// Shows a long list. Only the visible rows exist. The list scrolls by whole rows, and tells its entity which rows need
/// content.
class VirtualListView : public Behaviour,
                        public IComponent,
                        public Receives<RowSelected>,
                        public GuiListener,
                        public IMoveCapture,
                        public IScrollHandler,
                        public IBeginDragHandler,
                        public IDragHandler,
                        public IEndDragHandler {
 public:
  Ref<VirtualListRow> RowPrefab;
  Ref<EntityBehaviour> EntityOwner;
  float MinRowLength = 100, Spacing = 0;
  bool Vertical = false;
  bool InputLocked = false;
  float SecondsPerRow = 0.2f;
  FIELDS(Behaviour, RowPrefab, EntityOwner, MinRowLength, Spacing, Vertical, InputLocked, SecondsPerRow)

  // Read-only for other classes.
  int ItemCount = 0, SelectedIndex = 0;
  IntRange RealisedRange, VisibleRange;
  float Offset = 0, RowLength = 0;
  int RowsPerViewport = 0;
  bool AtStart = false, AtEnd = false;
  std::shared_ptr<IEntity> SelectedEntity;

  /// Makes the object a list. The list's entity exists while the list is visible.
  static Ref<VirtualListView> Build(GameObject& object);

  void SetItemCount(int count);
  void ScrollByRows(int rows);
  void Reset();

  // `index` is the index of an item. While the item has no row, `RowAt` and `RowContentAt` return null, and
  // `SetRowContent` does nothing.
  Ref<RectTransform> RowAt(int index) const;
  Ref<RectTransform> RowContentAt(int index) const;
  void SetRowContent(int index, const Ref<Transform>& rowContent);
  void RefreshIfSelected(int index);
  void ForgetRowContent(int index);

  void OnRowSelected(const Ref<VirtualListRow>& row);

  void On(const RowSelected& message) override { OnRowSelected(message.Row); }
  void OnScroll(PointerEventData* data) override;
  void OnBeginDrag(PointerEventData* data) override;
  void OnDrag(PointerEventData* data) override;
  void OnEndDrag(PointerEventData* data) override;
  void OnGUI() override;
  bool TakeMove(MoveDirection direction) override;  // selects the next or previous item
  void Awake() override;
  void Update() override;
  void OnDisable() override;
  void OnApplicationQuit() override { quitting = true; }

 private:
  float Pitch() const { return RowLength + Spacing; }
  float MaxOffset() const { return contentLength - viewportLength; }
  float MeasureViewport() const;
  int IndexAt(float position) const;
  IntRange ItemsInView() const;
  IntRange PlacesInView() const;
  Ref<VirtualListRow> FrameAt(int index) const;

  void RecomputeSizes();
  void Rebuild();
  void ClampFirstRow();
  void AimAtFirstRow();
  void StepOffset();
  void LayoutRows(IntRange range, IntRange visible, bool immediate);
  void AcquireRow(int siblingIndex);
  void ReleaseRow(int childIndex, bool immediate);
  void PlaceRows();
  void UpdateEdges();
  void Tell(EcsEvent&& event) { Tell(event); }
  void Tell(EcsEvent& event);

  bool HasFocus() const;  // whether a control in the list is selected
  Routine MoveSelectionBy(int direction);
  void SelectRow(const Ref<VirtualListRow>& row);
  void RefreshSelection();
  void ReleaseSelection();

  Ref<RectTransform> content;
  Ref<Canvas> canvas;
  float targetOffset = 0, viewportLength = 0, contentLength = 0;
  int firstRow = 0;
  bool dragging = false, lastDragTowardStart = false, quitting = false, needsRebuild = true, navigating = false;
};

}  // namespace game
