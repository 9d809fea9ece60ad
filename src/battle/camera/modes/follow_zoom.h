#pragma once

#include "framework/component.h"

namespace game {

/// The position of the follow camera as a single number, from 0 (close behind the vehicle) to 1 (far above it). The
/// height and the distance follow a Bezier curve.
class FollowZoomCurve {
 public:
  FollowZoomCurve() { Evaluate(); }

  float Zoom() const { return zoom; }
  void SetZoom(float value);
  float OffsetNormalized() const { return (offset + MaxOffset) / (2 * MaxOffset); }
  void SetOffsetNormalized(float value);  // 0 to 1; 0.5 is no offset
  float EffectiveZoom() const { return Mathf::Clamp01(zoom + offset); }
  void Reset();  // keeps the offset

  float Height() const { return height; }      // metres above the pivot
  float Back() const { return back; }          // metres behind the pivot
  float Angle() const { return angle; }        // radians above the horizon, seen from the pivot
  float Distance() const { return distance; }  // metres from the pivot

 private:
  static constexpr float FirstZoom = 0.05f, MaxOffset = 0.05f;
  void Evaluate();

  float zoom = FirstZoom, offset = 0;
  float height, back, angle, distance;
};

struct FollowZoomComponent : PlainComponent {
  FollowZoomCurve Curve;
};

}  // namespace game
