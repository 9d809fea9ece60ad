#pragma once

#include "fx/small_behaviours.h"

namespace game {

struct TrackWheel;

/// A wheel that moves with another one, or rides on none.
class WheelFollower : public SpinningWheel {
 public:
  explicit WheelFollower(const Ref<Transform>& bone) : SpinningWheel(bone) {}
  WheelFollower(const Ref<Transform>& bone, TrackWheel* reference, const Vector3& offset)
      : SpinningWheel(bone), Reference(reference), Offset(offset) {}

  TrackWheel* Reference = nullptr;  // of the same track
  Vector3 Offset;                   // from it, in the track's space

  void Place(const Ref<Transform>& space, const Vector3& position);
};

}  // namespace game
