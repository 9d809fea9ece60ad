#pragma once

#include "framework/event.h"

namespace platform {
class RectTransform;
}

namespace game {

/// A mark that moves along its rectangle; an empty and a full bar have none.
class ProgressFill : public Behaviour {
 public:
  Ref<RectTransform> Fill;
  FIELDS(Behaviour, Fill)

  float Value = 0;

  virtual void SetProgress(float value);
};

/// The same in a bar whose upper and lower edges are curves.
class CurveProgressFill : public ProgressFill {
 public:
  AnimationCurve TopCurve, BottomCurve;
  FIELDS(ProgressFill, TopCurve, BottomCurve)

  void SetProgress(float value) override;
};

/// Tells an entity how much of something is done.
struct Fraction01 : EcsEvent {
  explicit Fraction01(float value = 0) : Value(Mathf::Clamp01(value)) {}
  float Value;
  FIELDS(EcsEvent, Value)
};

}  // namespace game
