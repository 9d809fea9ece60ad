#pragma once

#include "framework/entity.h"

namespace game {

struct SmoothingState : PlainComponent {
  Vector3 LastPosition;  // after the last move
  Quaternion LastRotation;
  float Factor = 1;  // share of the movement that is applied; smaller after a long frame
  float Angle = 0;   // degrees turned by the last move
  float RotationFactor = 1;

  /// Restarts the smoothing at this place, so that earlier movement is ignored.
  void StartFrom(const Transform& place) {
    LastPosition = place.Position();
    LastRotation = place.Rotation();
  }
  static void Restart(IEntity& camera, const Transform& place) {
    if (auto* state = camera.TryGetComponentOf<SmoothingState>()) state->StartFrom(place);
  }
};

}  // namespace game
