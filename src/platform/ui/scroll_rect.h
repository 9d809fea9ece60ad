#pragma once

#include "platform/core/engine_event.h"
#include "platform/core/geometry.h"
#include "platform/ui/event_handlers.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

/// Scrolls its content behind a viewport, by dragging or with the wheel. Content that is pulled past its end moves
/// back.
///
/// The content moves in the canvas step of the frame. Changes are also reported there, even those by other code or a
/// layout. A position that is set before the first layout is lost, so call `Canvas::ForceUpdateCanvases` first.
class ScrollRect : public UIBehaviour,
                   public IInitializePotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler {
 public:
  Ref<RectTransform> Content;
  Ref<RectTransform> Viewport;  // default: its own rectangle
  bool Horizontal = true, Vertical = true;
  bool Inertia = true;
  float Elasticity = 0.1f;          // seconds until content past its end has moved back
  float DecelerationRate = 0.135f;  // part of the speed that is left after a second
  float ScrollSensitivity = 1;
  EngineEvent<Vector2> OnValueChanged;
  FIELDS(UIBehaviour, Content, Viewport, Horizontal, Vertical, Inertia, Elasticity, DecelerationRate, ScrollSensitivity,
         OnValueChanged)

  Vector2 NormalizedPosition() const { return {HorizontalNormalizedPosition(), VerticalNormalizedPosition()}; }
  void SetNormalizedPosition(const Vector2& value);
  float HorizontalNormalizedPosition() const { return Normalized(0); }  // 0 left, 1 right
  void SetHorizontalNormalizedPosition(float value) { SetNormalized(0, value); }
  float VerticalNormalizedPosition() const { return Normalized(1); }  // 0 bottom, 1 top; 1 if the content fits
  void SetVerticalNormalizedPosition(float value) { SetNormalized(1, value); }
  void StopMovement() { velocity = {}; }

  void OnInitializePotentialDrag(PointerEventData* data) override;
  void OnBeginDrag(PointerEventData* data) override;
  void OnDrag(PointerEventData* data) override;
  void OnEndDrag(PointerEventData* data) override;
  void OnScroll(PointerEventData* data) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend struct CanvasUpdate;
  void Move(float seconds);
  float Normalized(int axis) const;
  void SetNormalized(int axis, float value);
  void Place(Vector2 position);
  Ref<RectTransform> View() const;
  Rect ContentBounds() const;                   // in the space of the view; at least as large as the view
  Vector2 WayBack(const Vector2& moved) const;  // way back to the end of the content, after a move by `moved`

  Vector2 velocity, dragStart, contentStart, lastPosition;
  Rect reportedRoom, reportedContent;
  bool isDragging = false;
};

}  // namespace platform
