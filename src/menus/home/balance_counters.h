#pragma once

#include "framework/component.h"
#include "ui/numbers/animated_counter_text.h"
#include "ui/numbers/delta_counter_view.h"

namespace game {

/// Shows a balance of the player, minus the amount that a screen has reserved.
class BalanceCounterView : public Behaviour {
 public:
  Ref<AnimatedCounterText> Counter;
  FIELDS(Behaviour, Counter)
  std::int32_t Reserved = 0;
  void Show(std::int64_t balance);
  /// Shows the former balance at once, then counts to the new one.
  void ShowChange(std::int64_t former, std::int64_t balance);
};
class PrimaryCounterView : public BalanceCounterView, public IComponent {
 public:
  FIELDS(BalanceCounterView)
};
class SecondaryCounterView : public BalanceCounterView, public IComponent {
 public:
  FIELDS(BalanceCounterView)
};

/// Decoration: runs its counter to a new random number every few seconds.
class RandomCounterDriver : public Behaviour {
 public:
  Ref<DeltaCounterView> Counter;
  FIELDS(Behaviour, Counter)
  void Start() override { StartCoroutine(Run()); }

 private:
  Routine Run();
};

}  // namespace game
