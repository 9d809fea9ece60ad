/*
 * Changes player entities and sends events about them, then compares the lines that the message
 * feed shows as a result. The tests share the feed of the widget display and build their players
 * with a team, a name and an icon, because each line puts the icon number before the name. Time
 * has to run between an event and the look at the feed.
 */
#include "battle/hud/messages/player_news.h"

#include <gtest/gtest.h>

#include "battle/hud/feed_lines.h"
#include "battle/hud/hud_test.h"
#include "battle/hud/messages/message_feed.h"
#include "model/battle/player.h"
#include "model/battle/team.h"

namespace game {
namespace {

using Lines = std::vector<std::string>;

class PlayerNewsTest : public HudTest {
 protected:
  HudMessageFeed& feed = *Widget<HudMessageTemplates>().GetComponent<HudMessageFeed>();

  IEntity& Player(const std::string& name, int icon, std::uint8_t team) {
    IEntity& player = Entity<>();
    player.AddComponentOf<TeamComponent>([&](auto& side) { side.Team = team; });
    player.AddComponentOf<NameComponent>([&](auto& component) { component.Name = name; });
    player.AddComponentOf<IconComponent>([&](auto& component) { component.Number = icon; });
    return player;
  }
};

TEST_F(PlayerNewsTest, FeedReportsWhatPlayersDo) {
  SetText("hudJoined", "{name} joined");
  SetText("hudLeft", "{name} left");
  SetText("hudPlayerDestroyed", "{subject} > {object}");
  // This name equals a placeholder of the text, so it must be inserted without being filled in
  // again: the line reads "1 {object} > 2 Ben" and not "1 2 Ben > 2 Ben".
  IEntity& killer = Player("{object}", 1, 1);
  IEntity& victim = Player("Ben", 2, 2);
  PlayerKilledEvent killed;
  killed.Receiver = killer.Share();
  killed.Entity = victim.Share();
  Send(victim, killed);
  // The victim is deleted before any time has run, and the lines about its destruction and its
  // leaving must still name it.
  World().DeleteEntity(victim);
  Run(0.5f);
  EXPECT_EQ(LinesOf(feed), (Lines{"1 {object} joined", "2 Ben joined", "1 {object} > 2 Ben", "2 Ben left"}));
}

TEST_F(PlayerNewsTest, FeedReportsReturningWrecksButNotRemovedOnes) {
  SetText("hudInBattle", "{name} is back");
  IEntity &player = Player("Ben", 2, 2), &vehicle = Entity<TeamComponent, PartsShownMarker>();
  player.AddOwnGroup<PlayerGroupComponent>();
  vehicle.JoinGroup<PlayerGroupComponent>(player);
  Run(0.2f);
  feed.Clear();
  // The second round deletes the wreck instead of repairing it. The feed is not cleared between
  // the rounds, so the one expected line is still that of the first.
  for (bool comesBack : {true, false}) {
    vehicle.AddComponentOf<DestroyedComponent>();
    comesBack ? vehicle.RemoveComponentOf<DestroyedComponent>() : World().DeleteEntity(vehicle);
    Run(0.5f);
    EXPECT_EQ(LinesOf(feed), (Lines{"2 Ben is back"}));
  }
}

TEST_F(PlayerNewsTest, FeedReportsEveryFifthCountOfAStreak) {
  SetText("hudStreak", "{name} {count}");
  IEntity& player = Player("Anna", 1, 1);
  Run(0.2f);
  feed.Clear();
  auto& streak = player.AddComponentOf<StreakComponent>();
  for (int count : {4, 5, 7, 10}) {
    streak.Count = count;
    Send<StreakChangedEvent>(player);
  }
  Run(0.5f);
  EXPECT_EQ(LinesOf(feed), (Lines{"1 Anna 5", "1 Anna 10"}));
}

}  // namespace
}  // namespace game
