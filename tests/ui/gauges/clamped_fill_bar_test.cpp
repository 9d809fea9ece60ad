/*
 * Checks that a partly filled bar never looks empty or full.
 */
#include "ui/gauges/clamped_fill_bar.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(ClampedFill, PartialValuesKeepTheMarginToBothEnds) {
  // With a margin of 0.05, 0.01 is raised to 0.05 and 0.99 lowered to 0.95. Exactly 0 and 1 stay,
  // and values outside are cut to them.
  const std::pair<float, float> cases[] = {{0.01f, 0.05f}, {0.99f, 0.95f}, {0, 0},      {1, 1},
                                           {1.5f, 1},      {-0.2f, 0},     {0.5f, 0.5f}};
  for (auto [value, fill] : cases) EXPECT_FLOAT_EQ(ClampedFillBar::Clamp(value, 0.05f), fill) << value;
}

}  // namespace
}  // namespace game
