#pragma once

#include "framework/framework.h"

namespace platform {
class RectTransform;
}  // namespace platform

namespace game {

/// Grows rectangles to the edges of their parents each time it is enabled.
class RectFillTween : public Behaviour {
 public:
  float Duration = 1;  // seconds
  AnimationCurve Curve = AnimationCurve::EaseInOut(0, 0, 1, 1);
  std::vector<Ref<RectTransform>> Targets;
  FIELDS(Behaviour, Duration, Curve, Targets)
  float Elapsed = 0;

  void Restart();
  void ResetRects() { Apply(0); }
  void OnEnable() override { Restart(); }
  void Update() override;

 private:
  struct OffsetPair {
    Vector2 From, To;  // initial offsets of the lower left and the upper right corner
  };
  void Apply(float share);

  std::vector<OffsetPair> offsets;
};

}  // namespace game
