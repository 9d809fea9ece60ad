/*
 * Derives a rectangle's size and local position from its anchors, pivot, anchored position and
 * size delta, and converts writes to offsets, edges or the local position back into these values.
 * A setter that changes something calls Changed(), which marks the transform, collects the
 * behaviours of resized rectangles here and below, and then notifies them. Stretched children
 * store no size of their own: Size() asks the parent each time.
 */
#include "platform/ui/rect_transform.h"

#include "platform/core/game_object.h"
#include "platform/graphics/camera.h"
#include "platform/ui/canvas_update.h"
#include "platform/ui/layout_rebuilder.h"
#include "platform/ui/ui_behaviour.h"

namespace platform {

REGISTER(RectTransform);  // copied objects need this class, even if no code has used it before

namespace {

float& On(Vector2& value, int axis) { return axis == 0 ? value.X : value.Y; }

}  // namespace

RectTransform::RectTransform() { placesItself = true; }

// In the parent's space, the pivot is at AnchorPoint() + anchoredPosition. AnchorPoint() lies between the lower left
// and the upper right anchor; `pivot` is the fraction of the distance.
Vector2 RectTransform::AnchorPoint() const {
  if (!PlacesItself(parent)) return {};
  auto& outer = static_cast<const RectTransform&>(*parent);
  // With a parent 200 wide whose pivot is 0.5, anchors at 0 and 1 and an own pivot of 0.25, X is
  // 200 * (0.25 - 0.5) = -50.
  return outer.Size() * (anchorMin + (anchorMax - anchorMin) * pivot - outer.pivot);
}

Vector2 RectTransform::ParentSize() const {
  return PlacesItself(parent) ? static_cast<const RectTransform*>(parent)->Size() : Vector2();
}

Vector2 RectTransform::Size() const {
  Vector2 stretch = anchorMax - anchorMin;
  // Equal anchors end the recursion through the parents. With anchors at 0 and 1, a parent 200
  // wide and a delta of -20, the width is 180.
  return stretch.Equals({}) ? sizeDelta : ParentSize() * stretch + sizeDelta;
}

Rect RectTransform::Rect() const {
  RequireAlive();
  Vector2 size = Size();
  return {-pivot * size, size};
}

void RectTransform::PlaceLocally() const {
  Vector2 place = AnchorPoint() + anchoredPosition;
  localPosition = {place, localPosition.Z};
}

// Solves the sum in PlaceLocally for the anchored position, so that both agree after the local
// position was written.
void RectTransform::LocallyPlaced() { anchoredPosition = static_cast<Vector2>(localPosition) - AnchorPoint(); }

void RectTransform::CopyPlaceFrom(const Transform& source) {
  Transform::CopyPlaceFrom(source);
  if (!PlacesItself(&source)) {  // a plain transform that was never moved is placed on its anchors
    if (!localPosition.Equals({})) LocallyPlaced();
    return;
  }
  auto& rect = static_cast<const RectTransform&>(source);
  anchorMin = rect.anchorMin;
  anchorMax = rect.anchorMax;
  pivot = rect.pivot;
  anchoredPosition = rect.anchoredPosition;
  sizeDelta = rect.sizeDelta;
  Changed();
}

template <class T>
void RectTransform::Write(T& field, const T& value) {
  RequireAlive();
  if (field.Equals(value)) return;
  field = value;
  Changed();
}

void RectTransform::SetAnchorMin(const Vector2& value) { Write(anchorMin, value); }
void RectTransform::SetAnchorMax(const Vector2& value) { Write(anchorMax, value); }
void RectTransform::SetPivot(const Vector2& value) {
  // Must happen before Write, because FindResized compares the size with this value.
  if (!pivot.Equals(value)) reportedSize = {};  // reports a resize, because the graphics inside must move
  Write(pivot, value);
}
void RectTransform::SetAnchoredPosition(const Vector2& value) { Write(anchoredPosition, value); }
void RectTransform::SetSizeDelta(const Vector2& value) { Write(sizeDelta, value); }

Vector3 RectTransform::AnchoredPosition3D() const { return {anchoredPosition, localPosition.Z}; }

void RectTransform::SetAnchoredPosition3D(const Vector3& value) {
  // Writes only Z, which the anchors do not determine. X and Y follow from the anchored position.
  Write(localPosition, {localPosition.X, localPosition.Y, value.Z});
  SetAnchoredPosition(static_cast<Vector2>(value));
}

Vector2 RectTransform::OffsetMin() const { return anchoredPosition - sizeDelta * pivot; }
Vector2 RectTransform::OffsetMax() const { return anchoredPosition + sizeDelta * (Vector2::One - pivot); }

void RectTransform::SetOffsetMin(const Vector2& value) {
  Vector2 way = value - OffsetMin();
  // Keeps the upper right corner in place: with a pivot of 0.5 and a way of 10, the pivot moves by
  // 5 and the size shrinks by 10, so OffsetMax changes by 5 - 10 * 0.5 = 0.
  SetPlace(anchoredPosition + way * (Vector2::One - pivot), sizeDelta - way);
}

void RectTransform::SetOffsetMax(const Vector2& value) {
  Vector2 way = value - OffsetMax();
  SetPlace(anchoredPosition + way * pivot, sizeDelta + way);
}

void RectTransform::SetPlace(const Vector2& position, const Vector2& size) {
  RequireAlive();
  if (anchoredPosition.Equals(position) && sizeDelta.Equals(size)) return;
  anchoredPosition = position;
  sizeDelta = size;
  Changed();
}

void RectTransform::SetSizeWithCurrentAnchors(Axis axis, float size) {
  int i = static_cast<int>(axis);
  Vector2 stretched = ParentSize() * (anchorMax - anchorMin), delta = sizeDelta;
  // Solves Size() for the delta on one axis: if the anchors are 150 apart, a size of 200 needs a
  // delta of 50.
  On(delta, i) = size - On(stretched, i);
  SetSizeDelta(delta);
}

void RectTransform::SetInsetAndSizeFromParentEdge(Edge edge, float inset, float size) {
  RequireAlive();
  int i = edge == Edge::Left || edge == Edge::Right ? 0 : 1;
  bool isFarEdge = edge == Edge::Right || edge == Edge::Top;
  Vector2 from = anchorMin, to = anchorMax, position = anchoredPosition, delta = sizeDelta;
  // With both anchors on the edge nothing is stretched, so the delta is the size itself.
  On(from, i) = On(to, i) = isFarEdge ? 1 : 0;
  On(delta, i) = size;
  float own = On(pivot, i);
  // For a size of 100, an inset of 10 and a pivot of 0.25, the pivot is at 10 + 25 = 35 from the
  // left edge, or at -10 - 75 = -85 from the right edge.
  On(position, i) = isFarEdge ? -inset - size * (1 - own) : inset + size * own;
  // All four values are written before the single Changed(), so no behaviour sees a half-placed
  // rectangle.
  if (!anchorMin.Equals(from) || !anchorMax.Equals(to)) {
    anchorMin = from;
    anchorMax = to;
    anchoredPosition = position;
    sizeDelta = delta;
    Changed();
  } else {
    SetPlace(position, delta);
  }
}

std::array<Vector3, 4> RectTransform::GetWorldCorners() const {
  // The type needs its namespace here, because the method Rect() hides it inside the class.
  platform::Rect rect = Rect();
  const Matrix4x4& world = LocalToWorldMatrix();
  auto corner = [&](float x, float y) { return world.MultiplyPoint3x4({x, y}); };
  return {corner(rect.X, rect.Y), corner(rect.X, rect.YMax()), corner(rect.XMax(), rect.YMax()),
          corner(rect.XMax(), rect.Y)};
}

void RectTransform::Changed() {
  MarkChanged();
  // Everything is collected before the first call, because a behaviour may change the hierarchy
  // while it is notified.
  std::vector<Ref<UIBehaviour>> told;
  FindResized(told);
  for (auto& behaviour : told) {
    // An earlier call may have destroyed or disabled this behaviour.
    if (behaviour && behaviour->IsActiveAndEnabled()) behaviour->OnRectTransformDimensionsChange();
  }
}

void RectTransform::FindResized(std::vector<Ref<UIBehaviour>>& behaviours) {
  Vector2 size = Size();
  // Ends the walk for the whole branch, because the children's sizes depend on this rectangle only
  // through its size.
  if (size.Equals(reportedSize)) return;
  // Stored before the behaviours are called, so a change made by one of them reports only what
  // differs from this size.
  reportedSize = size;
  if (behaviours.empty()) behaviours.reserve(8);
  for (Component* component : GetGameObject()->Components()) {
    if (component->Class().Is(ClassOf<UIBehaviour>())) behaviours.push_back(static_cast<UIBehaviour*>(component));
  }
  for (Transform* child : children) {
    if (PlacesItself(child)) static_cast<RectTransform*>(child)->FindResized(behaviours);
  }
}

void RectTransform::ParentChanged() {
  Changed();
  CanvasUpdate::OrderChanged();
}

void RectTransform::ChildrenChanged() {
  CanvasUpdate::OrderChanged();
  if (LayoutRebuilder::IsGroup(*this)) LayoutRebuilder::MarkLayoutForRebuild(this);
}

void RectTransform::TellParent() {
  // Switching this object on or off is handled by the parent like a change of its children.
  if (PlacesItself(parent)) static_cast<RectTransform*>(parent)->ChildrenChanged();
}

bool RectTransformUtility::ScreenPointToLocalPointInRectangle(const Ref<RectTransform>& rect,
                                                              const Vector2& screenPoint, const Ref<Camera>& camera,
                                                              Vector2& localPoint) {
  localPoint = {};
  Plane plane(rect->Forward(), rect->Position());
  Ray ray = camera ? camera->ScreenPointToRay(screenPoint) : Ray({screenPoint, -1000}, Vector3::Forward);
  float distance = 0;
  if (!plane.Raycast(ray, distance)) return false;
  localPoint = static_cast<Vector2>(rect->InverseTransformPoint(ray.GetPoint(distance)));
  return true;
}

bool RectTransformUtility::RectangleContainsScreenPoint(const Ref<RectTransform>& rect, const Vector2& screenPoint,
                                                        const Ref<Camera>& camera) {
  Vector2 local;
  // The result must be checked first, because a missed plane leaves (0, 0), which can lie inside
  // the rectangle.
  return ScreenPointToLocalPointInRectangle(rect, screenPoint, camera, local) && rect->Rect().Contains(local);
}

}  // namespace platform
