/*
 * Checks that the level is the number of table entries a total has reached, and how far the total
 * is into that level.
 */
#include "model/user/level_progress.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(LevelProgress, EachEntryOfTheTableStartsALevel) {
  const std::int32_t table[] = {100, 250, 500}, fromZero[] = {0, 500}, single[] = {50};
  // Total 499 has reached 100 and 250, so it is 249 into a span of 250. At the last level counting
  // goes on from the entry before: 800 gives 800 - 250 = 550, more than the span.
  const struct {
    std::span<const std::int32_t> Table;
    std::int64_t Total;
    int Level, InLevel, Span;
    bool IsMax;
  } cases[] = {{table, 0, 0, 0, 100, false},      {table, 100, 1, 0, 150, false},    {table, 499, 2, 249, 250, false},
               {table, 500, 3, 250, 250, true},   {table, 800, 3, 550, 250, true},   {single, 70, 1, 70, 50, true},
               {fromZero, 20, 1, 20, 500, false}, {fromZero, 705, 2, 705, 500, true}};
  for (const auto& expected : cases) {
    const LevelProgress progress(expected.Total, expected.Table);
    EXPECT_EQ(progress.Level, expected.Level) << expected.Total;
    EXPECT_EQ(progress.InLevel, expected.InLevel) << expected.Total;
    EXPECT_EQ(progress.Span, expected.Span) << expected.Total;
    EXPECT_EQ(progress.IsMax, expected.IsMax) << expected.Total;
  }
}

}  // namespace
}  // namespace game
