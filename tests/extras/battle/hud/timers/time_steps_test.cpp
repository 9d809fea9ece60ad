/*
 * Checks the arithmetic that divides time into steps, above all at the borders between them.
 */
#include "extras/battle/hud/timers/time_steps.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(TimeSteps, FirstStepLasts30SecondsAndLaterStepsAMinute) {
  TimeStepConfig config;
  // A step includes its end: 30 + 60 = 90 is still in step 2, and 91 is in step 3.
  const std::pair<float, int> cases[] = {{-1, 0}, {0, 0},  {30, 1},  {31, 2},  {60, 2},
                                         {90, 2}, {91, 3}, {150, 3}, {151, 4}, {211, 5}};
  for (auto [time, step] : cases) EXPECT_EQ(TimeStepRules::StepAt(config, time), step) << time;
  EXPECT_EQ(TimeStepRules::StepFor(config, 29, 0), 0);
  EXPECT_EQ(TimeStepRules::StepFor(config, 59, 0), 1);
  EXPECT_EQ(TimeStepRules::StepFor(config, 125, 40), 3);
  EXPECT_EQ(TimeStepRules::StepFor(config, 124, 40), 2);
  EXPECT_EQ(TimeStepRules::TimeToStep(config, 100, 31), 1);
  EXPECT_EQ(TimeStepRules::TimeToStep(config, 119, 32), 1);
  EXPECT_EQ(TimeStepRules::StepRemainder(config, 10, 40), 20);
  // 122 + 3 = 125 is also where StepFor() above goes from 2 to 3.
  EXPECT_EQ(TimeStepRules::StepRemainder(config, 122, 40), 3);
  // The result is not checked; the call must only return for a time without end.
  TimeStepRules::StepAt(config, Mathf::Infinity);
}

}  // namespace
}  // namespace game
