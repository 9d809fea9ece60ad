#pragma once

#include "framework/framework.h"

namespace game {

/// Seconds that divide a match into steps: two fixed steps, then one step for each minute.
struct TimeStepConfig : Behaviour {
  int FirstStep = 30, SecondStep = 30, Grace = 5, FourthValue = 10;
  FIELDS(Behaviour, FirstStep, SecondStep, Grace, FourthValue)
};

struct TimeStepRules {
  static int StepAt(const TimeStepConfig& config, float time);
  static int StepFor(const TimeStepConfig& config, float played, float extra);
  static float TimeToStep(const TimeStepConfig& config, float played, float extra);
  static float StepRemainder(const TimeStepConfig& config, float played, float extra);
};

}  // namespace game
