/*
 * Sends loss events and adds text components, then compares the lines that reach the message feed.
 * The wording depends on the kind of loss, on whether there is a local player and on whether the
 * battle has sides.
 */
#include "battle/hud/messages/battle_messages.h"

#include <gtest/gtest.h>

#include "battle/hud/battle_panels.h"
#include "battle/hud/feed_lines.h"
#include "battle/hud/messages/message_feed.h"
#include "battle/hud/messages/player_news.h"
#include "battle/world/battle_progress.h"
#include "model/battle/player.h"

namespace game {
namespace {

using BattleMessagesTest = BattlePanels;

TEST_F(BattleMessagesTest, FeedReportsWhoseVehicleWasLostAndWhy) {
  SetText("hudLostFellDeep", "{name} of {side} fell deep");
  SetText("hudLostRammed", "{side} rammed {name}");
  auto& feed = *Widget<BattleMessageTemplates>().GetComponent<HudMessageFeed>();
  // Posted lines reach the view with a delay, so the comma operator runs 3 seconds before the last
  // line is read.
  const auto lastLine = [&] { return Run(3), LinesOf(feed).back(); };
  FallLossEvent fall;
  fall.IsDeep = true;
  Send(enemy, fall);
  EXPECT_EQ(lastLine(), "1 Bob of hudTheirs fell deep");
  // Without a local player there is no "theirs", so the side is named by its team.
  me.RemoveComponentOf<LocalPlayerComponent>();
  enemy.AddComponentOf<CauseMarker>();
  Send<CollisionLossEvent>(enemy);
  EXPECT_EQ(lastLine(), "hudTeam2 rammed 1 Bob");
  EXPECT_THROW(Send<VehicleLostEvent>(enemy), ArgumentError);

  SetText("hudFellDeep", "{name} fell deep");
  Entity<FreeForAllMarker>();
  Send(enemy, fall);
  EXPECT_EQ(lastLine(), "1 Bob fell deep") << "there are no sides";
}

TEST_F(BattleMessagesTest, FinishedTextsAppearInTheFeed) {
  Run(0.2f);
  const auto& feed = *Widget<BattleMessageTemplates>().GetComponent<HudMessageFeed>();
  // Lines already in the feed are counted first, so that only the new ones are compared.
  const std::size_t before = feed.View->Lines.size();
  Entity().AddComponentOf<BattleHintText>([](auto& text) { text.Text = "hint"; });
  Entity().AddComponentOf<HudTextComponent>([](auto& text) { text.Text = "text"; });
  Run(0.5f);
  const auto lines = LinesOf(feed);
  EXPECT_EQ(std::vector(lines.begin() + static_cast<int>(before), lines.end()),
            (std::vector<std::string>{"hint", "text"}));
}

}  // namespace
}  // namespace game
