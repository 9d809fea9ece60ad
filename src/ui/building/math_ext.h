#pragma once

#include "framework/framework.h"

namespace game {

struct MathExt {
  /// Degrees, by the shorter way; reaches the target when it is nearer than the step.
  static float MoveTowardsAngle(float current, float target, float maxStep) {
    float way = std::fmod(target - current, 360.0f);
    if (way < 0) way += 360;
    if (way > 180) way -= 360;
    if (std::fabs(way) < maxStep) return target;
    return current + std::copysign(std::fmin(std::fabs(way), maxStep), way);
  }
};

struct ArrayExt {
  static bool IsNotEmpty(const auto& array) { return std::size(array) > 0; }
};

struct Float2 {
  static void SetComponent(Vector2& vector, int index, float value) {
    if (index != 0 && index != 1) ThrowIndexError(index, 2);
    (index == 0 ? vector.X : vector.Y) = value;
  }
};

}  // namespace game
