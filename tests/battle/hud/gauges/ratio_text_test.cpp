/*
 * Checks the two number pairs of a ratio text, the width reserved for the second pair and the
 * conversion of numbers to words.
 */
#include "battle/hud/gauges/ratio_text.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using RatioTextTest = HudTest;

TEST_F(RatioTextTest, TextKeepsItsWidthWhenDigitsChange) {
  auto& ratio = Add<RatioText>([](GameObject& object, RatioText& widget) {
    widget.FirstText = object.Child("1")->AddComponent<Text>();
    widget.SecondText = object.Child("2")->AddComponent<Text>();
  });
  ratio.SetFirst(3);
  ratio.SetSecond(5);
  EXPECT_EQ(ratio.FirstText->Content(), "3/5");
  auto width = [&] { return ratio.SecondText->GetComponent<LayoutElement>()->PreferredWidth(); };
  ratio.SetLeft(71);
  // A negative preferred width means that the layout element sets none.
  EXPECT_EQ(width(), -1);
  ratio.SetFixedWidth(true);
  float first = width();
  ratio.SetLeft(88);
  EXPECT_EQ(width(), first);
  EXPECT_EQ(ratio.SecondText->GetPreferredValues("88/8").X, first);  // the width of the widest digit
  // The new converter rewrites the text at once: 88 becomes "many", and the 0 after the slash
  // "none".
  ratio.SetConverter([](int value) { return value ? "many" : "none"; });
  EXPECT_EQ(ratio.SecondText->Content(), "many/none");
}

}  // namespace
}  // namespace game
