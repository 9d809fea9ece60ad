#pragma once

#include "framework/framework.h"
#include "platform/core/curves.h"

namespace platform {
class Graphic;
class Image;
}  // namespace platform

namespace game {

class RectRevealClip;

/// Animates a value along a curve. A new target replaces the running animation. When the object is activated, the
/// animation runs from 0.
class ValueTween : public Behaviour {
 public:
  AnimationCurve Curve = AnimationCurve::EaseInOut(0, 0, 1, 1);
  float Duration = 0.15f;
  FIELDS(Behaviour, Curve, Duration)

 protected:
  float Share(float elapsed) const { return Curve.Evaluate(Duration > 0 ? Mathf::Clamp01(elapsed / Duration) : 1); }
  void Run(Routine way);

 private:
  Coroutine running;
};

/// Splits a bar in two parts: the lower part ends at the value, and the upper part begins there.
class RevealPairTween : public ValueTween {
 public:
  Ref<RectRevealClip> Lower, Upper;
  FIELDS(ValueTween, Lower, Upper)

  void AddParts(GameObject& bar);  // for prefabs without parts

  float Value() const { return value; }
  void AnimateTo(float target);
  void SetImmediate(float target);
  void Awake() override { Show(0); }
  void OnEnable() override { Run(Move(0, value)); }

 private:
  Routine Move(float from, float to);
  void Show(float split);
  float value = 0;
};

/// Shows two values in one bar: the current value, and the value after a gain.
class PairBar : public ValueTween {
 public:
  FIELDS(ValueTween)
  void AnimateTo(float first, float second);  // the second part grows from the first value
  void Awake() override { Show(0, 0); }
  void OnEnable() override { Run(Move(0, value, value, secondValue)); }

 protected:
  virtual void Show(float first, float second) = 0;

 private:
  Routine Move(float fromFirst, float toFirst, float fromSecond, float toSecond);
  float value = 0, secondValue = 0;
};

class RevealBar : public PairBar {
 public:
  /// `Primary` ends at the first value, `Secondary` at the second value. `Rest` is the remaining bar.
  Ref<RectRevealClip> Primary, Rest, Secondary;
  FIELDS(PairBar, Primary, Rest, Secondary)
  Ref<Graphic> PartA() const;
  Ref<Graphic> PartB() const;

 protected:
  void Show(float first, float second) override;
};

class DualFillBar : public PairBar {
 public:
  Ref<Image> SecondFill, FirstFill;
  FIELDS(PairBar, SecondFill, FirstFill)

  void AddFills();  // adds the images to its own object

 protected:
  void Show(float first, float second) override;
};

}  // namespace game
