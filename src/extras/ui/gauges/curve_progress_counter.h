#pragma once

#include "framework/framework.h"

namespace platform {
class Slider;
class Text;
}  // namespace platform

namespace game {

/// Counts from one number to another along a curve, and shows it as a text and on a slider.
class CurveProgressCounter : public Behaviour {
 public:
  static constexpr std::string_view ReachedTrigger = "Reached", WasFullTrigger = "WasFull";

  float Duration = 1;  // seconds
  AnimationCurve Curve = AnimationCurve::EaseInOut(0, 0, 1, 1);
  std::int64_t From = 0, To = 0;
  std::int64_t Total = 0;        // with 0, the text stays empty
  Ref<platform::Slider> Slider;  // its value is the number * 100
  Ref<platform::Text> Text;
  Ref<GameObject> Target;  // its animator gets the triggers; can be null
  FIELDS(Behaviour, Duration, Curve, From, To, Total, Slider, Text, Target)

  float Elapsed = 0, StartTime = 0;
  bool StartRequested = false, Started = false, Running = false;

  void Update() override;

 private:
  void ShowCount();
  void Fire(std::string_view trigger);
};

}  // namespace game
