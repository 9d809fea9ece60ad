/*
 * Turns the world corners 0 and 2, which lie opposite each other, into the reference's local space
 * and returns the box between them.
 */
#include "ui/layout/rect_in_space.h"

#include "platform/ui/rect_transform.h"

namespace game {

Rect RectInSpace::RectIn(const Ref<RectTransform>& rect, const Ref<Transform>& reference) {
  if (!reference) return {};
  auto corners = rect->GetWorldCorners();
  Vector3 low = reference->InverseTransformPoint(corners[0]), high = reference->InverseTransformPoint(corners[2]);
  return {low.X, low.Y, high.X - low.X, high.Y - low.Y};
}

}  // namespace game
