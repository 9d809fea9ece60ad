#pragma once

#include "framework/entity.h"

namespace game {

struct SmoothingState : PlainComponent {
  Vector3 LastPosition;  // after the last move
  Quaternion LastRotation;
  float Factor = 1;  // of the way that the object may go: less in a frame that takes long
  float Angle = 0;   // degrees turned by the last move
  float RotationFactor = 1;

  /// What lies before this place is no move.
  void StartFrom(const Transform& place) {
    LastPosition = place.Position();
    LastRotation = place.Rotation();
  }
  static void Restart(IEntity& camera, const Transform& place) {
    if (auto* state = camera.TryGetComponentOf<SmoothingState>()) state->StartFrom(place);
  }
};

}  // namespace game
