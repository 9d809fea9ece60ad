/*
 * Checks how durations become text, including negative and fractional seconds.
 */
#include "services/loop/time_format.h"

#include <gtest/gtest.h>

using namespace game;

TEST(TimeFormat, DurationsAreWrittenLikeAClock) {
  const std::pair<float, const char*> cases[] = {
      {65, "01:05"}, {3725.5f, "1:02:05"}, {59.9f, "00:59"}, {-3, "00:00"}, {90000, "25:00:00"}};
  for (auto [seconds, text] : cases) EXPECT_EQ(TimeFormat::FormatDuration(seconds), text);
  EXPECT_EQ(TimeFormat::FormatWhole(-1.5), "-1");
  // The zero is put before the finished number, sign included.
  EXPECT_EQ(TimeFormat::TwoDigits(-5), "0-5");
  EXPECT_EQ(TimeText::MinutesSeconds(125), "2:05");
  // Minutes are not carried into hours here.
  EXPECT_EQ(TimeText::MinutesSeconds(3600), "60:00");
}
