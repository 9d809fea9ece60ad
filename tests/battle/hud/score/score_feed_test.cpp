/*
 * Checks the sum of points and the lines with their reasons in the score feed. Score events for a
 * player go in; the counter adds up their amounts, the feed gets a line for each, and a clearing
 * event resets both and hides the content at once.
 */
#include "battle/hud/score/score_feed.h"

#include <gtest/gtest.h>

#include "battle/hud/feed_lines.h"
#include "battle/hud/hud_test.h"

namespace game {
namespace {

using Lines = std::vector<std::string>;

using ScoreFeedTest = HudTest;

TEST_F(ScoreFeedTest, PointsAddUpWithTheirReasons) {
  auto& score = Widget<HudScoreFeed>();
  SetText("hudHitScore", "{amount} hit");
  SetText("hudDestructionScore", "{amount} for {name}");
  SetText("hudStreakScore", "+{amount}: {name} {value}");
  IEntity& player = Entity<>();
  HitScoreEvent hit;
  hit.Amount = 25;
  Send(player, hit);
  DestructionScoreEvent destruction;
  destruction.Amount = 100;
  destruction.Name = "[BOT]Rex";
  destruction.Icon = 4;
  Send(player, destruction);
  StreakScoreEvent streak;
  // The minus sign replaces the plus of the text, so the line begins with "-5" and not with "+-5".
  streak.Amount = -5;
  // The opening bracket is dropped so that the name cannot act as a sprite tag, and its {value} is
  // not replaced by 3.
  streak.Name = "<sprite={value}>";
  streak.Value = 3;
  Send(player, streak);
  EXPECT_EQ(score.Counter->Value(), 120);
  Run(0.5f);
  EXPECT_EQ(score.Counter->Text->Content(), "+120");
  EXPECT_EQ(LinesOf(*score.Feed), (Lines{"25 hit", "100 for 4 Rex", "-5: sprite={value}> 3"}));
  const auto& alpha = score.GetTransform()->Find("Content")->GetComponent<CanvasGroup>()->Alpha;
  score.Highlighted = true;
  Send(player, hit);
  Frame();
  EXPECT_EQ(alpha, 1);
  Send<ScoreClearedEvent>(player);
  Frame();
  EXPECT_EQ(alpha, 0);
  EXPECT_EQ(score.Counter->Value(), 0);
  EXPECT_TRUE(score.Feed->View->Lines.empty());
}

}  // namespace
}  // namespace game
