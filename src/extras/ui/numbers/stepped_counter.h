#pragma once

#include "framework/component.h"

namespace platform {
class Text;
}

namespace game {

/// Shows a number that counts to its new value within five seconds, then plays an animation.
class SteppedCounterText : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view CountedTrigger = "Counted";

  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  std::int64_t Shown = 0, Target = 0;

  void AnimateTo(std::int64_t value);  // finishes a running count first
  void SetImmediate(std::int64_t value);
  virtual void Refresh();
  void OnDisable() override { FinishCount(); }

 private:
  Routine Count(std::int64_t target);
  void FinishCount();
  Coroutine running;
  bool isCounting = false;
};

struct IntCounter : PlainComponent {
  std::int32_t First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
  void Add(std::int32_t n) { First = WrapAdd(First, n); }
  void AddSecond(std::int32_t n) { Second = WrapAdd(Second, n); }
};

}  // namespace game
