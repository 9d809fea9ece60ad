/*
 * Checks the feed lines about objectives that players take and deliver. Events are sent for the
 * local player and for an enemy, and the relation in each line is worked out from the team of the
 * player and that of the viewer. A taken objective belongs to the other team, while a delivery
 * counts for the player's own.
 */
#include "battle/hud/messages/team_event_message.h"

#include <gtest/gtest.h>

#include "battle/hud/battle_panels.h"
#include "battle/hud/feed_lines.h"
#include "battle/hud/messages/battle_messages.h"
#include "battle/hud/messages/message_feed.h"
#include "framework/entity.h"
#include "model/battle/mode_rules.h"
#include "model/battle/player.h"

namespace game {
namespace {

using TeamEventMessageTest = BattlePanels;

TEST_F(TeamEventMessageTest, FeedReportsWhoseObjectiveWasTakenAndDelivered) {
  SetText("hudObjectiveTaken", "{relation} taken by {name}");
  SetText("hudObjectiveDelivered", "{name} for {relation}");
  auto& feed = *Widget<BattleMessageTemplates>().GetComponent<HudMessageFeed>();
  Run(0.2f);  // until the messages about the new players were posted
  // Clears the feed first, so that each call returns just the four lines of its own events.
  const auto tell = [&] {
    feed.Clear();
    for (IEntity* player : {&me, &enemy}) {
      Send<PlayerTookObjectiveEvent>(*player);
      Send<PlayerDeliveredObjectiveEvent>(*player);
    }
    return Run(0.5f), LinesOf(feed);
  };
  using Lines = std::vector<std::string>;
  EXPECT_EQ(tell(),
            (Lines{"hudTheirs taken by 1 Me", "1 Me for hudOurs", "hudOurs taken by 1 Bob", "1 Bob for hudTheirs"}));
  // Without a local player there is no own side, so the same events must name the teams by number
  // instead of "ours" and "theirs".
  me.RemoveComponentOf<LocalPlayerComponent>();
  EXPECT_EQ(tell(),
            (Lines{"hudTeam2 taken by 1 Me", "1 Me for hudTeam1", "hudTeam1 taken by 1 Bob", "1 Bob for hudTeam2"}));
}

TEST_F(TeamEventMessageTest, FeedNamesNoOwnerOfAControlPoint) {
  SetText("hudPointTaken", "{name} took a point");
  // The marker has to be there before the event, because it makes the feed use the text for
  // points, which has no relation to fill in.
  battle.AddComponentOf<ControlModeMarker>();
  auto& feed = *Widget<BattleMessageTemplates>().GetComponent<HudMessageFeed>();
  Run(0.2f);
  feed.Clear();
  Send<PlayerTookObjectiveEvent>(me);
  Run(0.5f);
  EXPECT_EQ(LinesOf(feed), std::vector<std::string>{"1 Me took a point"});
}

}  // namespace
}  // namespace game
