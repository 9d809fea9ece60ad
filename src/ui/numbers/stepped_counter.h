#pragma once

#include "framework/component.h"

namespace platform {
class Text;
}

namespace game {

/// A number that counts to another one in whole steps, within five seconds, and then plays an animation.
class SteppedCounterText : public Behaviour, public IComponent {
 public:
  static constexpr std::string_view CountedTrigger = "Counted";

  Ref<platform::Text> Text;
  FIELDS(Behaviour, Text)

  std::int64_t Shown = 0, Target = 0;

  void AnimateTo(std::int64_t value);  // a running count ends at once
  void SetImmediate(std::int64_t value);
  virtual void Refresh();
  void OnDisable() override { FinishCount(); }

 private:
  Routine Count(std::int64_t target);
  void FinishCount();
  Coroutine running;
  bool isCounting = false;
};

/// Two integers that are counted up.
struct IntCounter : PlainComponent {
  std::int32_t First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
  void Add(std::int32_t n) { First = Sum(First, n); }
  void AddSecond(std::int32_t n) { Second = Sum(Second, n); }

 private:
  static std::int32_t Sum(std::int32_t a, std::int32_t b) {  // wraps around
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(a) + static_cast<std::uint32_t>(b));
  }
};

}  // namespace game
