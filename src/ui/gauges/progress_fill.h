#pragma once

#include "framework/event.h"

namespace platform {
class RectTransform;
}

namespace game {

/// Moves a mark along a bar. The mark is hidden when the bar is empty or full.
class ProgressFill : public Behaviour {
 public:
  Ref<RectTransform> Fill;
  FIELDS(Behaviour, Fill)

  float Value = 0;

  virtual void SetProgress(float value);
};

/// Moves a mark along a bar whose upper and lower edges are curves.
class CurveProgressFill : public ProgressFill {
 public:
  AnimationCurve TopCurve, BottomCurve;
  FIELDS(ProgressFill, TopCurve, BottomCurve)

  void SetProgress(float value) override;
};

/// Tells an entity its progress, from 0 to 1.
struct Fraction01 : EcsEvent {
  explicit Fraction01(float value = 0) : Value(Mathf::Clamp01(value)) {}
  float Value;
  FIELDS(EcsEvent, Value)
};

}  // namespace game
