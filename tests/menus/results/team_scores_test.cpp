#include "menus/results/team_scores.h"

#include <gtest/gtest.h>

#include "battle/world/battle_progress.h"
#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "menus/rooms/battle_room_settings.h"
#include "menus/rooms/room_choice.h"
#include "model/battle/team.h"
#include "model/rooms/room_components.h"
#include "ui/gauges/fill_bar.h"

namespace game {
namespace {

struct TeamScores : testing::Test, NavigationWorld {
  TeamScores() : NavigationWorld({"TeamScoreSystem"}) {
    SetText("roomReady", "ready"), SetText("roomNotReady", "waits"), SetText("roomLeader", "leads");
  }

  IEntity& InRoom() {
    IEntity& entity = With();
    entity.JoinGroup<RoomGroupComponent>(RoomKey);
    return entity;
  }
  IEntity& Open(BattleModeKind mode, bool isAllowed = true) {
    room = &InRoom();
    room->AddComponentOf<RoomSettingsComponent>(
        [&](auto& made) { made.Settings.Mode = mode, made.Settings.PrimaryLimit = 3; });
    Give(*room, Of<JoinPermissionComponent>(isAllowed));
    return *room;
  }
  template <class... Components>
  IEntity& OnSide(std::uint8_t side, const Components&... components) {
    IEntity& entity = InRoom();
    Give(entity, Of<TeamComponent>(side), components...);
    return entity;
  }

  static constexpr EntityId RoomKey = 77;
  IEntity* room = nullptr;
};

TEST_F(TeamScores, ScoresAreMeasuredByTheGoalOrByTheLeader) {
  auto view = Make({800, 40}, &TeamScoreView::Build);
  const auto fills = [&] { return std::pair(view->FirstFill->Fill(), view->SecondFill->Fill()); };
  Open(BattleModeKind::Teams);
  IEntity& first = OnSide(1, TeamScoreComponent());
  EXPECT_EQ(fills(), std::pair(0.0f, 0.0f));
  OnSide(2, Of<TeamScoreComponent>(4));
  first.GetComponentOf<TeamScoreComponent>().Score = 1;
  Send(ScoreChangedEvent(), first);
  EXPECT_THAT(TextsIn(view), ElementsAre("4", "1"));
  EXPECT_EQ(fills(), std::pair(1.0f, 0.25f));
  Give(*room, Of<ScoreGoalComponent>(8), Of<TeamScoresComponent>(2, 6));
  EXPECT_EQ(fills(), std::pair(0.75f, 0.25f));
  room->RemoveComponentOf<TeamScoresComponent>();
  Give(*room, Of<TeamScoresComponent>(-1, 9));  // the last hit has led beyond the goal
  EXPECT_EQ(fills(), std::pair(1.0f, 0.0f));
}

}  // namespace
}  // namespace game
