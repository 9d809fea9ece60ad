#pragma once

#include "framework/framework.h"
#include "platform/core/curves.h"
#include "platform/ui/text.h"

namespace game {

/// Shows a number that counts to its new value.
class AnimatedCounterText : public Behaviour {
 public:
  static constexpr std::string_view CountingFlag = "Counting";

  AnimationCurve Curve = AnimationCurve::EaseInOut(0, 0, 1, 1);
  float Duration = 0.15f;  // seconds
  Ref<platform::Text> Text;
  std::string Format = "{0:N0}";
  FIELDS(Behaviour, Curve, Duration, Text, Format)

  std::int64_t Value() const { return value; }
  void AnimateTo(std::int64_t target);
  void SetImmediate(std::int64_t number);
  void SetFormat(std::string_view text) { Format = text; }  // used from the next number on

  void OnEnable() override;
  void OnDisable() override { isShown = false; }

 private:
  void ShowValue(std::int64_t number) const;
  void SetCounting(bool isCounting) const;
  void Stop();
  Routine Count(std::int64_t from, std::int64_t to);

  static constexpr std::int64_t Unset = -1;
  std::int64_t value = Unset;
  Coroutine running;
  bool skipIntro = false;
  bool isShown = false;  // false until `OnEnable`, even if the object is already active
};

}  // namespace game
