/*
 * Turns the zoom and its offset into a point on a Bezier curve, and recalculates the cached
 * height, distances and angle after every change.
 */
#include "battle/camera/modes/follow_zoom.h"

#include "services/math/bezier.h"

namespace game {

void FollowZoomCurve::SetZoom(float value) {
  zoom = Mathf::Clamp01(value);
  Evaluate();
}
void FollowZoomCurve::SetOffsetNormalized(float value) {
  offset = Mathf::Clamp01(value) * (2 * MaxOffset) - MaxOffset;
  Evaluate();
}
void FollowZoomCurve::Reset() { SetZoom(FirstZoom); }

void FollowZoomCurve::Evaluate() {
  // The curve runs from 1.45 m up and 5.45 m back to 31.05 m up and 7.6 m back.
  constexpr Vector2 p0(1.45f, 5.45f), p1(9.3f, 13.95f), p2(22.45f, 15.65f), p3(31.05f, 7.6f);
  Vector2 point = Bezier::Cubic(EffectiveZoom(), p0, p1, p2, p3);
  height = point.X;
  back = point.Y;
  angle = std::atan2(height, back);
  distance = static_cast<float>(std::sqrt(double(height) * height + double(back) * back));
}

}  // namespace game
