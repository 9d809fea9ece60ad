#pragma once

#include "framework/framework.h"

namespace game {

struct TrackWheel;

/// Rotates a bone about its x axis, in addition to its other rotations.
class SpinningWheel {
 public:
  explicit SpinningWheel(const Ref<Transform>& bone) : Bone(bone) {}
  virtual ~SpinningWheel() = default;

  float Radius = 0;  // metres
  Ref<Transform> Bone;
  float LastAngle = 0;  // degrees

  void Rotate(float angle);
};

/// A wheel that moves with another one, or has a fixed position.
class WheelFollower : public SpinningWheel {
 public:
  explicit WheelFollower(const Ref<Transform>& bone) : SpinningWheel(bone) {}
  WheelFollower(const Ref<Transform>& bone, TrackWheel* reference, const Vector3& offset)
      : SpinningWheel(bone), Reference(reference), Offset(offset) {}

  TrackWheel* Reference = nullptr;  // a wheel of the same track; can be null
  Vector3 Offset;                   // relative to the reference, in the track's space

  void Place(const Ref<Transform>& space, const Vector3& position);
};

}  // namespace game
