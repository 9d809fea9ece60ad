/*
 * Converts match times in seconds to step numbers and to the seconds left around a step. StepAt
 * numbers a point in time, StepFor builds on it to choose the step that is due, and TimeToStep
 * compares both. All functions are pure and depend only on the config and the times passed in. The
 * examples below use the default config of 30, 30 and 5.
 */
#include "extras/battle/hud/timers/time_steps.h"

namespace game {

static int WholeMinutes(float seconds) { return TruncToInt32(seconds / 60); }

// A time on a boundary still belongs to the earlier step. Time 90 leaves a rest of 60, exactly one
// minute, and gives 1 + 1 = 2; time 91 gives 1 + 2 = 3.
int TimeStepRules::StepAt(const TimeStepConfig& config, float time) {
  if (time <= 0) return 0;
  if (time <= static_cast<float>(config.FirstStep)) return 1;
  if (time <= static_cast<float>(WrapAdd(config.FirstStep, config.SecondStep))) return 2;
  float rest = time - static_cast<float>(config.SecondStep);
  int minutes = WrapAdd(WholeMinutes(rest), -(config.FirstStep / 60));
  return WrapAdd(minutes, rest == static_cast<float>(minutes) * 60 ? 1 : 2);
}

int TimeStepRules::StepFor(const TimeStepConfig& config, float played, float extra) {
  if (played < static_cast<float>(config.FirstStep)) return 0;
  if (played < 60) return 1;
  if (extra <= static_cast<float>(config.SecondStep)) return StepAt(config, played + extra) - 1;
  int minutes = WholeMinutes(played);
  // In the first `Grace` seconds of a minute the step just reached is still due: 63 played gives
  // 1, while 70 gives 2, if `extra` is above 30.
  bool isGrace = static_cast<float>(config.Grace) > played - 60 * static_cast<float>(minutes);
  return WrapAdd(minutes, isGrace ? 0 : 1);
}

float TimeStepRules::TimeToStep(const TimeStepConfig& config, float played, float extra) {
  int reached = StepAt(config, played + extra);
  if (played < static_cast<float>(config.FirstStep)) return 0;
  int due = StepFor(config, played, extra);
  if (due == 0) return 0;
  // If `extra` reaches just one step past the due one, the part above `SecondStep` counts. With 70
  // played and 40 extra, 3 is reached, 2 is due and the result is 10. With 100 extra, 4 is reached
  // and the next line gives 120 - 70 = 50.
  if (reached == WrapAdd(due, 1)) return extra - static_cast<float>(config.SecondStep);
  return std::max(60 * static_cast<float>(due) - played, 0.0f);
}

float TimeStepRules::StepRemainder(const TimeStepConfig& config, float played, float extra) {
  if (extra <= static_cast<float>(config.SecondStep)) return extra;
  if (played < static_cast<float>(config.FirstStep)) return static_cast<float>(config.FirstStep) - played;
  // Counts down the grace within the current minute: 63 played gives 5 - 3 = 2. Later in the
  // minute the result is negative.
  return static_cast<float>(config.Grace) - (played - 60 * static_cast<float>(WholeMinutes(played)));
}

}  // namespace game
