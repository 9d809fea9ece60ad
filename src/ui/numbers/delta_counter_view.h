#pragma once

#include "framework/framework.h"

namespace platform {
class Text;
}

namespace game {

/// Shows the difference between a number and a base value. The number can count to a new value.
class DeltaCounterView : public Behaviour {
 public:
  static constexpr std::string_view DoneTrigger = "Counted";

  Ref<Text> Label;
  FIELDS(Behaviour, Label)
  std::int64_t Current = 0, Base = 0, Target = 0;

  void SetValue(std::int64_t value);
  void SetBase(std::int64_t value);
  void AnimateTo(std::int64_t value);  // finishes a running count first
  void UpdateLabel();

 private:
  Routine Count();

  bool isCounting = false;
};

}  // namespace game
