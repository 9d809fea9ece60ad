/*
 * Checks which text and remaining time the team event banner shows for the actions of the teams.
 * The banner has no direct call here: the tests add a team and an action to an entity, and it
 * reacts to these components and to the team of the local player. The text key depends on whether
 * the acting team is the player's own, and its number is the team of the entity that has the
 * action.
 */
#include "battle/hud/messages/team_event_banner.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"
#include "model/battle/player.h"
#include "model/battle/team.h"

namespace game {
namespace {

using TeamEventBannerTest = HudTest;

TEST_F(TeamEventBannerTest, BannerNamesTheActingSide) {
  auto& banner = Widget<TeamEventBanner>();
  IEntity& player = Entity<LocalPlayerComponent>();
  player.AddComponentOf<TeamComponent>([](auto& team) { team.Team = 1; });
  struct Case {
    std::uint8_t Acting, Subject;
    float Seconds;
    std::string Text, Time;
  };
  // Fractions of a second are cut off and times in the past count as zero: 65.5 seconds become
  // 1:05, 9 seconds become 0:08 after one frame, and -30 become 0:00. The sides of earlier cases
  // keep their actions, so the newest one has to win.
  for (auto& [acting, subject, seconds, text, time] :
       {Case{1, 2, 65.5f, "hudOwnActionTeam2", "1:05"}, Case{2, 2, 9, "hudEnemyActionTeam2", "0:08"},
        Case{2, 1, -30, "hudEnemyActionTeam1", "0:00"}, Case{1, 0, 5, "-", "0:04"}}) {
    IEntity& side = Entity<>();
    side.AddComponentOf<TeamComponent>([&](auto& team) { team.Team = subject; });
    side.AddComponentOf<TeamActionComponent>([&](auto& action) {
      action.ActingTeam = acting;
      action.End = GameTime::Now() + seconds;
    });
    Frame();
    EXPECT_EQ(banner.Text->Content(), text);
    EXPECT_EQ(banner.Timer->GetComponent<Text>()->Content(), time);
  }
}

TEST_F(TeamEventBannerTest, PlayerWhoJoinsLateSeesTheBanner) {
  IEntity& side = Entity<TeamActionComponent>();
  side.GetComponentOf<TeamActionComponent>().ActingTeam = 2;
  side.AddComponentOf<TeamComponent>().Team = 1;
  Frame();
  Entity<LocalPlayerComponent>().AddComponentOf<TeamComponent>([](auto& team) { team.Team = 1; });
  // No frame is run after the player has got a team, so the banner has to react to the component
  // itself.
  EXPECT_EQ(Widget<TeamEventBanner>().Text->Content(), "hudEnemyActionTeam1");
}

TEST_F(TeamEventBannerTest, BannerShowsTheRemainingActionWhenAnotherEnds) {
  auto& banner = Widget<TeamEventBanner>();
  Entity<LocalPlayerComponent>().AddComponentOf<TeamComponent>([](auto& team) { team.Team = 1; });
  const auto act = [&](std::uint8_t team, float seconds) -> IEntity& {
    IEntity& side = Entity<>();
    side.AddComponentOf<TeamComponent>([&](auto& own) { own.Team = team; });
    side.AddComponentOf<TeamActionComponent>([&](auto& action) {
      action.ActingTeam = team;
      action.End = GameTime::Now() + seconds;
    });
    return side;
  };
  IEntity &own = act(1, 60), &enemy = act(2, 10);
  Run(1);
  // Each call lets another second pass, which gives the banner time to fade and also moves the
  // countdown on.
  const auto isHidden = [&] {
    Run(1);
    return banner.GetComponentInParent<CanvasGroup>()->Alpha == 0;
  };
  EXPECT_FALSE(isHidden());
  enemy.RemoveComponentOf<TeamActionComponent>();
  EXPECT_FALSE(isHidden());
  EXPECT_EQ(banner.Text->Content(), "hudOwnActionTeam1");
  // The action began with 60 seconds, and three runs of one second have passed since then.
  EXPECT_EQ(banner.Timer->GetComponent<Text>()->Content(), "0:57");
  own.RemoveComponentOf<TeamActionComponent>();
  IEntity& next = act(2, 60);
  EXPECT_FALSE(isHidden()) << "it began in the same frame";
  next.RemoveComponentOf<TeamActionComponent>();
  EXPECT_TRUE(isHidden());
}

}  // namespace
}  // namespace game
