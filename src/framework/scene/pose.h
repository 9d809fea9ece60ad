#pragma once

#include "framework/system.h"

namespace game {

inline void CopyPose(const Ref<Component>& target, const Ref<Transform>& source) {
  target->GetTransform()->SetPose(source->Position(), source->Rotation());
}

/// Limits an angle in degrees. An angle beyond a full turn is first changed by one turn, not more.
inline float ClampAngle(float angle, float min, float max) {
  if (angle < -360) angle += 360;
  if (angle > 360) angle -= 360;
  return angle < min ? min : angle > max ? max : angle;
}

}  // namespace game
