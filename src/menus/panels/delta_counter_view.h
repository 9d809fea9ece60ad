#pragma once

#include "framework/framework.h"
#include "platform/ui/text.h"

namespace game {

/// Shows how far a number is above another one.
class DeltaCounterView : public Behaviour {
 public:
  Ref<Text> Label;
  FIELDS(Behaviour, Label)
  std::int64_t Current = 0, Base = 0;

  void SetValue(std::int64_t value);
  void SetBase(std::int64_t value);
  void UpdateLabel();
};

}  // namespace game
