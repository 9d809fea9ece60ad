#pragma once

#include "framework/framework.h"
#include "platform/core/curves.h"

namespace platform {
class Text;
}

namespace game {

/// Shows a number that moves towards its target.
class AnimatedFloatText : public Behaviour {
 public:
  AnimationCurve Curve = AnimationCurve::EaseInOut(0, 0, 1, 1);
  Ref<platform::Text> Text;
  std::string Format = "{0:N0}";
  float Duration = 0.15f;
  FIELDS(Behaviour, Curve, Text, Format, Duration)

  float Shown() const { return shown; }
  float Target() const { return target; }
  void SetTarget(float value);
  void SetImmediate(float value);

  void OnEnable() override;
  void Update() override;

 private:
  void Show(float value);
  float elapsed = 0, shown = 0, target = -1;
  bool skipsIntro = false;  // the value was set while the object was hidden
};

}  // namespace game
