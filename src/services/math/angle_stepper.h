#pragma once

#include "framework/framework.h"

namespace game {

/// Turns an angle to a target angle by the shorter way, with constant acceleration. In degrees.
///
/// A turn that takes T seconds starts with the factor 4 / T² and reverses its acceleration half-way.
class AngleStepper {
 public:
  static constexpr float HalfTurn = 180;

  float Travelled = 0, Distance = 0;  // never negative
  float Acceleration = 0, Speed = 0;
  float Direction = 0;  // 1 or -1

  void Start(float from, float to, float factor) {
    SetSpan(from, to);
    TakeShorterWay();
    Restart(factor);
  }
  void Restart(float factor) {  // repeats the last turn
    Speed = Travelled = 0;
    Acceleration = factor * Distance;
  }
  float SetSpan(float from, float to) {
    Distance = std::fabs(to - from);
    return Direction = to < from ? -1.0f : 1.0f;
  }
  void TakeShorterWay() {
    if (Distance <= HalfTurn) return;
    Direction = -Direction;
    Distance = 2 * HalfTurn - Distance;
  }
  float ReverseAcceleration() { return Acceleration = -Acceleration; }

  /// Returns the change of the angle within `seconds`.
  float Advance(float seconds) {
    if (Travelled >= Distance) return 0;
    float step = std::min((Speed + 0.5f * seconds * Acceleration) * seconds, Distance - Travelled);
    Speed += seconds * Acceleration;
    Travelled += step;
    return step * Direction;
  }
};

struct MathExt {
  /// Turns `current` towards `target` by the shorter way, by at most `maxStep` degrees.
  static float MoveTowardsAngle(float current, float target, float maxStep) {
    float way = std::fmod(target - current, 360.0f);
    if (way < 0) way += 360;
    if (way > 180) way -= 360;
    if (std::fabs(way) < maxStep) return target;
    return current + std::copysign(std::fmin(std::fabs(way), maxStep), way);
  }
};

}  // namespace game
