/*
 * Checks the two score bars of a room, first against the leading score and then against a score
 * goal, with scores taken from the team entities or from the room itself.
 */
#include "menus/results/team_scores.h"

#include "battle/world/battle_progress.h"
#include "menus/rooms/room_fixture.h"
#include "ui/gauges/fill_bar.h"

namespace game {
namespace {

struct TeamScores : RoomFixture {
  TeamScores() : RoomFixture({"TeamScoreSystem"}) {}
};

TEST_F(TeamScores, BarsShowScoresRelativeToGoalOrToLeader) {
  auto view = Make({800, 40}, &TeamScoreView::Build);
  const auto fills = [&] { return std::pair(view->FirstFill->Fill(), view->SecondFill->Fill()); };
  Open(BattleModeKind::Teams);
  IEntity& first = OnSide(1, TeamScoreComponent());
  EXPECT_EQ(fills(), std::pair(0.0f, 0.0f));
  OnSide(2, Of<TeamScoreComponent>(4));
  first.GetComponentOf<TeamScoreComponent>().Score = 1;
  Send(ScoreChangedEvent(), first);
  // Side 2 comes first here. Without a goal the leader's 4 is the full length, so 1 fills a
  // quarter.
  EXPECT_THAT(TextsIn(view), ElementsAre("4", "1"));
  EXPECT_EQ(fills(), std::pair(1.0f, 0.25f));
  Give(*room, Of<ScoreGoalComponent>(8), Of<TeamScoresComponent>(2, 6));
  // The room's own scores now replace those of the teams: 6 / 8 and 2 / 8.
  EXPECT_EQ(fills(), std::pair(0.75f, 0.25f));
  room->RemoveComponentOf<TeamScoresComponent>();
  Give(*room, Of<TeamScoresComponent>(-1, 9));  // the last hit exceeded the goal
  // Both ends are clamped: 9 / 8 becomes 1, and -1 becomes 0.
  EXPECT_EQ(fills(), std::pair(1.0f, 0.0f));
}

}  // namespace
}  // namespace game
