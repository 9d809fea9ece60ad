#pragma once

#include "framework/component.h"
#include "ui/core/animated_counter_text.h"
#include "ui/core/stepped_counter.h"

namespace game {

/// Shows a balance of the player, less what a screen has set aside of it.
class BalanceCounterView : public Behaviour {
 public:
  Ref<AnimatedCounterText> Counter;
  FIELDS(Behaviour, Counter)
  std::int32_t Reserved = 0;
  void Show(std::int64_t balance);
};
class PrimaryCounterView : public BalanceCounterView, public IComponent {
 public:
  FIELDS(BalanceCounterView)
};
class SecondaryCounterView : public BalanceCounterView, public IComponent {
 public:
  FIELDS(BalanceCounterView)
};

}  // namespace game
