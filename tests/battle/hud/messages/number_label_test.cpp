/*
 * Checks that a number label fills the number of an event into its text, is almost opaque one
 * frame later and has faded out completely after five more seconds.
 */
#include "battle/hud/messages/number_label.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using NumberLabelTest = HudTest;

TEST_F(NumberLabelTest, LabelShowsItsNewNumberForSomeSeconds) {
  SetText("hudRound", "Round {0}");
  const auto& label = Widget<HudNumberLabel>();
  HudLabelEvent round;
  round.Argument = 3;
  Send(Entity<>(), round);
  Frame();
  EXPECT_EQ(label.Text->Content(), "Round 3");
  EXPECT_GT(label.GetComponent<CanvasGroup>()->Alpha, 0.9f);
  Run(5);
  EXPECT_EQ(label.GetComponent<CanvasGroup>()->Alpha, 0);
}

}  // namespace
}  // namespace game
