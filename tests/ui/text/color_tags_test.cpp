#include "ui/text/color_tags.h"

#include <gtest/gtest.h>

using namespace game;

TEST(ColorTags, ColourChannelsAreTruncated) {
  // 0.5 * 255 is 127.5, cut to 127 or 7F; rounding would give 80.
  EXPECT_EQ(UiColorUtil::ToHex({1, 0.5f, 0}), "FF7F00");
  EXPECT_THROW(UiColorUtil::ToHex({1.1f, 0, 0}), IndexError);
  EXPECT_THROW(UiColorUtil::ToHex({0, -0.5f, 0}), IndexError);
}
