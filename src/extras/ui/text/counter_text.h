#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}  // namespace platform

namespace game {

class AnimatedCounterText;

/// Counts up to a number each time it is shown.
class CounterPanel : public Behaviour {
 public:
  Ref<AnimatedCounterText> Counter;
  FIELDS(Behaviour, Counter)
  void Show(std::int64_t value);  // always counts up from the start
};

/// Shows a number in the first of its texts.
class CounterText : public Behaviour {
 public:
  std::vector<Ref<Text>> Texts;  // the first shows the number
  FIELDS(Behaviour, Texts)

  void Reset() { SetValue(0); }
  void SetValue(std::int64_t value);
};

}  // namespace game
