/*
 * Scrolls by changing the anchored position of the content. Drag and wheel handlers place the
 * content at once, while Move runs in the canvas step: it derives a velocity from the dragging,
 * and after the release lets the content coast or pulls it back to its end. Bounds are measured in
 * the view's space, and WayBack turns them into the distance to the nearest allowed position. Move
 * also compares the view and the content with the rectangles last reported, and raises the event
 * if one differs.
 */
#include "platform/ui/scroll_rect.h"

#include <cmath>

#include "platform/core/mathf.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas_update.h"
#include "platform/ui/rect_transform.h"

namespace platform {
namespace {

float On(const Vector2& value, int axis) { return axis == 0 ? value.X : value.Y; }
float& On(Vector2& value, int axis) { return axis == 0 ? value.X : value.Y; }

/// Returns how far the content moves when it is pulled past its end. The resistance grows, so that the result stays
/// below `length`.
float Rubber(float pulled, float length) {
  // For a length of 200, a pull of 100 gives (1 - 1 / 1.275) * 200, about 43.
  return (1 - 1 / (std::fabs(pulled) * 0.55f / length + 1)) * length * Mathf::Sign(pulled);
}

}  // namespace

void ScrollRect::OnEnable() { CanvasUpdate::Add(*this); }

void ScrollRect::OnDisable() {
  CanvasUpdate::Remove(*this);
  // Otherwise a drag that was cut off here would go on after the component is enabled again.
  isDragging = false;
  velocity = {};
}

Ref<RectTransform> ScrollRect::View() const { return Viewport ? Viewport : GetRectTransform(); }

Rect ScrollRect::ContentBounds() const {
  Ref<RectTransform> view = View();
  Rect room = view->Rect();
  if (!Content) return room;
  Vector2 low = static_cast<Vector2>(view->InverseTransformPoint(Content->GetWorldCorners()[0])), high = low;
  for (const Vector3& corner : Content->GetWorldCorners()) {
    Vector2 point = static_cast<Vector2>(view->InverseTransformPoint(corner));
    low = Vector2::Min(low, point);
    high = Vector2::Max(high, point);
  }
  Vector2 size = high - low, pivot = Content->Pivot();
  for (int axis = 0; axis < 2; ++axis) {  // content that is smaller than the view is placed by its pivot
    float missing = On(room.Size(), axis) - On(size, axis);
    if (missing <= 0) continue;
    // In a view 300 wide, content 200 wide with a pivot of 0.5 gets bounds of 300 that start 50
    // lower. They fit the view exactly, so there is one resting position.
    On(size, axis) += missing;
    On(low, axis) -= missing * On(pivot, axis);
  }
  return {low, size};
}

Vector2 ScrollRect::WayBack(const Vector2& moved) const {
  constexpr float rounding = 0.001f;
  Rect room = View()->Rect(), content = ContentBounds();
  Vector2 back;
  for (int axis = 0; axis < 2; ++axis) {
    if (!(axis == 0 ? Horizontal : Vertical)) continue;
    // Negative if there is a gap at the low end: with a view from 0 and content from 20, the way
    // back is -20.
    float low = On(room.Min(), axis) - On(content.Min(), axis) - On(moved, axis);
    float high = On(room.Max(), axis) - On(content.Max(), axis) - On(moved, axis);
    if (low < -rounding) On(back, axis) = low;
    // If both ends show a gap, the left end wins horizontally and the top end vertically.
    if (high > rounding && (axis == 1 || low >= -rounding)) On(back, axis) = high;
  }
  return back;
}

float ScrollRect::Normalized(int axis) const {
  Rect room = View()->Rect(), content = ContentBounds();
  float hidden = On(content.Size(), axis) - On(room.Size(), axis);
  if (hidden <= 0) return axis == 0 ? 0 : 1;
  return (On(room.Min(), axis) - On(content.Min(), axis)) / hidden;
}

void ScrollRect::SetNormalized(int axis, float value) {
  if (!Content) return;
  Rect room = View()->Rect(), content = ContentBounds();
  float hidden = On(content.Size(), axis) - On(room.Size(), axis);
  if (hidden <= 0) return;
  Vector3 place = Content->LocalPosition();
  // Solves Normalized() for the movement: with a view from 0, content from -100, 200 hidden and a
  // value of 0.25, the way is 0 - 50 + 100 = 50.
  float way = On(room.Min(), axis) - value * hidden - On(content.Min(), axis);
  (axis == 0 ? place.X : place.Y) += way;
  if (std::fabs(way) > 0.01f) Content->SetLocalPosition(place);
  On(velocity, axis) = 0;
}

void ScrollRect::SetNormalizedPosition(const Vector2& value) {
  SetNormalized(0, value.X);
  SetNormalized(1, value.Y);
}

void ScrollRect::Place(Vector2 position) {
  Vector2 present = Content->AnchoredPosition();
  if (!Horizontal) position.X = present.X;
  if (!Vertical) position.Y = present.Y;
  Content->SetAnchoredPosition(position);
}

void ScrollRect::Move(float seconds) {
  if (!Content) return;
  constexpr float standing = 1;  // units per second; slower content stops
  Vector2 position = Content->AnchoredPosition();
  if (seconds > 0 && isDragging) {
    Vector2 pulled = (position - lastPosition) / seconds;
    // The velocity follows the drag gradually: a frame of 0.02 seconds takes over a fifth of the
    // difference, so holding still before the release slows the content.
    velocity = Inertia ? Vector2::Lerp(velocity, pulled, seconds * 10) : Vector2();
  } else if (seconds > 0) {
    Vector2 back = WayBack({});
    for (int axis = 0; axis < 2; ++axis) {
      float& speed = On(velocity, axis);
      if (On(back, axis) != 0) {
        // Each axis is damped alone, as the X of a vector, because one can move back while the
        // other coasts.
        Vector2 from{On(position, axis), 0}, way{speed, 0};
        from = Vector2::SmoothDamp(from, from + Vector2(On(back, axis), 0), way, Elasticity,
                                   std::numeric_limits<float>::infinity(), seconds);
        On(position, axis) = from.X;
        speed = way.X;
      } else {
        // The power makes the slowing independent of the frame rate: two frames of half a second
        // leave 0.367 each, together 0.135.
        speed = Inertia ? speed * std::pow(DecelerationRate, seconds) : 0;
        On(position, axis) += speed * seconds;
      }
      if (std::fabs(speed) < standing) speed = 0;
    }
    Place(position);
  }
  // Read after placing, so the next frame measures only what has moved the content since.
  lastPosition = Content->AnchoredPosition();

  Rect room = View()->Rect(), content = ContentBounds();
  if (room == reportedRoom && content == reportedContent) return;
  reportedRoom = room;
  reportedContent = content;
  OnValueChanged.Invoke(NormalizedPosition());
}

void ScrollRect::OnInitializePotentialDrag(PointerEventData* data) {
  if (data && data->Button == PointerButton::Left) velocity = {};
}

void ScrollRect::OnBeginDrag(PointerEventData* data) {
  if (!data || data->Button != PointerButton::Left || !Content || !IsActive()) return;
  RectTransformUtility::ScreenPointToLocalPointInRectangle(View(), data->Position, data->PressEventCamera(), dragStart);
  contentStart = lastPosition = Content->AnchoredPosition();
  isDragging = true;
}

void ScrollRect::OnDrag(PointerEventData* data) {
  Vector2 point;
  if (!isDragging || !data || data->Button != PointerButton::Left || !Content ||
      !RectTransformUtility::ScreenPointToLocalPointInRectangle(View(), data->Position, data->PressEventCamera(),
                                                                point)) {
    return;
  }
  // Measured from the start of the drag, so that the resistance of earlier events does not add up.
  Vector2 position = contentStart + point - dragStart;
  Vector2 back = WayBack(position - Content->AnchoredPosition()), length = View()->Rect().Size();
  position += back;
  for (int axis = 0; axis < 2; ++axis) {
    // The position is already back at the end. `back` points against the pull, so subtracting
    // moves the content past the end again, by the damped distance.
    if (On(back, axis) != 0) On(position, axis) -= Rubber(On(back, axis), On(length, axis));
  }
  Place(position);
}

void ScrollRect::OnEndDrag(PointerEventData* data) {
  if (!data || data->Button == PointerButton::Left) isDragging = false;
}

void ScrollRect::OnScroll(PointerEventData* data) {
  if (!data || !Content || !IsActive()) return;
  const Vector2 turn = data->ScrollDelta;
  Vector2 way = -turn;             // turning the wheel down or to the right shows the content there
  if (!Horizontal || !Vertical) {  // both wheels move the content in the only possible direction
    // The stronger axis counts: a turn of (0, -1) gives 1, which moves vertical content up or
    // horizontal content to the left.
    const float forward = std::fabs(turn.X) > std::fabs(turn.Y) ? turn.X : -turn.Y;
    way = Horizontal ? Vector2(-forward, 0) : Vector2(0, forward);
  }
  Place(Content->AnchoredPosition() + way * ScrollSensitivity);
}

}  // namespace platform
