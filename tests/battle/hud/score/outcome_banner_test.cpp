/*
 * Checks the text and colour of a result on a banner with two colours and one result text.
 */
#include "battle/hud/score/outcome_banner.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using OutcomeBannerTest = HudTest;

TEST_F(OutcomeBannerTest, EachResultHasItsTextAndColour) {
  auto& banner = Add<OutcomeBanner>([](GameObject& object, OutcomeBanner& widget) {
    object.AddComponent<CanvasGroup>();
    widget.Label = object.Child("Label")->AddComponent<Text>();
    widget.Colors = {Color::White, Color::Green};
    widget.ResultKey1 = {"won"};
  });
  banner.ShowResult1();
  EXPECT_EQ(banner.Label->Content(), "won");
  EXPECT_EQ(banner.Label->Color(), Color::Green);
  // The old text must survive the failed call, so whatever throws has to come before the label is
  // written.
  EXPECT_THROW(banner.ShowResult2(), IndexError);
  EXPECT_EQ(banner.Label->Content(), "won");
}

}  // namespace
}  // namespace game
