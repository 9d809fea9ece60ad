/*
 * Drives several room panels in one world: choice buttons, team scores, roster rows, invitation
 * queries, level checks and level rows. The fixture loads eight systems at once, so each test runs
 * with the handlers of the other panels present. Tests give or remove components and send events,
 * then read back texts, fills or the answers written into the event. Room entities share one group
 * key, and Open must run before a test uses the room pointer.
 */
#include <gtest/gtest.h>

#include "battle/world/battle_progress.h"
#include "framework/entity.h"
#include "framework/node.h"
#include "menus/navigation/navigation_world.h"
#include "menus/players/entry_popup.h"
#include "menus/players/entry_rows.h"
#include "menus/results/team_scores.h"
#include "menus/rooms/battle_room_settings.h"
#include "menus/rooms/echo_rows.h"
#include "menus/rooms/entity_traces.h"
#include "menus/rooms/room_choice.h"
#include "menus/rooms/roster_rows.h"
#include "model/battle/team.h"
#include "model/items/item_components.h"
#include "model/rooms/room_components.h"
#include "platform/ui/button.h"
#include "platform/ui/event_system.h"
#include "platform/ui/selectable.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/gauges/fill_bar.h"
#include "ui/lists/selection_events.h"
#include "ui/menu/view_queries.h"

namespace game {
namespace {

struct RoomPanels : testing::Test, NavigationWorld {
  RoomPanels()
      : NavigationWorld({"ChoicePanelSystem", "TeamScoreSystem", "RosterRowSpawnSystem", "RosterPanelSystem",
                         "RosterQuerySystem", "RosterLabelSystem", "MemberCheckSystem", "PanelEchoSystem"}) {
    SetText("roomReady", "ready"), SetText("roomNotReady", "waits"), SetText("roomLeader", "leads");
  }

  IEntity& InRoom() {
    IEntity& entity = With();
    entity.JoinGroup<RoomGroupComponent>(RoomKey);
    return entity;
  }
  // The permission is given after the settings, so handlers see a room that has its rules first.
  // Calling this again would replace the room pointer but leave the old entity in the group.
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
  // Two entities are made: a user with the level and a member that refers to it by id. A level
  // check has to follow that id.
  IEntity& Member(std::uint8_t side, int level = 1) {
    return OnSide(side, Of<RoomMemberComponent>(With(Of<LevelComponent>(level)).Id()));
  }
  // Goes through the names in a fixed order, skips hidden buttons and writes a dash for disabled
  // ones, so one string covers both visibility and state.
  std::string Choices() const {
    std::string choices;
    for (std::string name : {"Play", "FirstSide", "SecondSide", "Watch"}) {
      if (auto button = Shown(name)) choices += button->GetComponent<Button>()->Interactable() ? name + " " : "- ";
    }
    return choices;
  }

  static constexpr EntityId RoomKey = 77;
  IEntity* room = nullptr;
};

TEST_F(RoomPanels, TheSidesWithRoomCanBeChosenOnce) {
  auto panel = Make({800, 40}, &ChoicePanel::Build);
  Open(BattleModeKind::Teams);
  IEntity& first = OnSide(1, SideFullMarker(), RoomSideMarker());
  IEntity& second = OnSide(2, RoomSideMarker());
  EXPECT_EQ(Choices(), "- SecondSide Watch ");
  EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject(), panel->ButtonC);
  EXPECT_EQ(panel->ButtonD->GetComponent<Button>()->FindSelectableOnUp(), panel->ButtonB->GetComponent<Selectable>());
  first.RemoveComponentOf<SideFullMarker>();
  EXPECT_EQ(Choices(), "FirstSide SecondSide Watch ");

  std::vector<EntityId> joined;
  Watch<RoomJoinEvent>([&](auto&, IEntity& target) { joined.push_back(target.Id()); });
  Push("SecondSide");
  // FirstSide was free a moment ago, but the press on SecondSide has disabled the whole panel, so
  // just one join is recorded.
  Push("FirstSide");
  EXPECT_THAT(joined, ElementsAre(second.Id()));
  EXPECT_EQ(Choices(), "- - - ");
  Send(RoomReadyEvent(), *room);
  EXPECT_EQ(Choices(), "");
}

TEST_F(RoomPanels, WhoMayNotPlayCanWatch) {
  Open(BattleModeKind::FreeForAll, false);
  Make({800, 40}, &ChoicePanel::Build);
  EXPECT_EQ(Choices(), "- Watch ");
  Push("Watch");
  EXPECT_THAT(Events, testing::Contains("ChoiceFlagEvent"));
  EXPECT_EQ(Count("RoomChoiceMadeEvent"), 1);
}

TEST_F(RoomPanels, ScoresAreMeasuredByTheGoalOrByTheLeader) {
  auto view = Make({800, 40}, &TeamScoreView::Build);
  // The first fill belongs to side 2 and the second fill to side 1, as the scores below show.
  const auto fills = [&] { return std::pair(view->FirstFill->Fill(), view->SecondFill->Fill()); };
  Open(BattleModeKind::Teams);
  IEntity& first = OnSide(1, TeamScoreComponent());
  // Side 2 is still missing and side 1 has no points, so there is no leader to divide by and both
  // fills must be 0.
  EXPECT_EQ(fills(), std::pair(0.0f, 0.0f));
  OnSide(2, Of<TeamScoreComponent>(4));
  first.GetComponentOf<TeamScoreComponent>().Score = 1;
  // The score was changed in place, so the event is what tells the panel about it.
  Send(ScoreChangedEvent(), first);
  EXPECT_THAT(TextsIn(view), ElementsAre("4", "1"));
  // Without a goal the leader's score is the measure: 4 / 4 = 1 and 1 / 4 = 0.25.
  EXPECT_EQ(fills(), std::pair(1.0f, 0.25f));
  Give(*room, Of<ScoreGoalComponent>(8), Of<TeamScoresComponent>(2, 6));
  // With a goal of 8 the room's own scores count: 6 / 8 = 0.75 and 2 / 8 = 0.25.
  EXPECT_EQ(fills(), std::pair(0.75f, 0.25f));
  room->RemoveComponentOf<TeamScoresComponent>();
  Give(*room, Of<TeamScoresComponent>(-1, 9));  // the last hit has led beyond the goal
  // 9 / 8 and -1 / 8 lie outside the bar and are limited to 1 and 0.
  EXPECT_EQ(fills(), std::pair(1.0f, 0.0f));
}

TEST_F(RoomPanels, RowsFollowTheMembersOfTheirSide) {
  Open(BattleModeKind::Teams);
  IEntity& leader = Member(1);
  Give(leader, MemberLeadsMarker());
  Make({400, 400}, [](GameObject& object) { return RosterRows::Build(object, 1); });
  // The leader was there before the list and this member comes after it, so both ways into the
  // list are tested. The member of side 2 must get no row.
  IEntity& second = Member(1);
  Member(2);
  EXPECT_THAT(Texts("State"), ElementsAre("leads", "waits"));
  Give(second, MemberReadyMarker());
  Engine().DeleteEntity(leader);
  EXPECT_THAT(Texts("State"), ElementsAre("ready"));
  Member(1);  // gets the leader's row
  // The order is left open because the new member takes over a used row and need not come last.
  EXPECT_THAT(Texts("State"), testing::UnorderedElementsAre("ready", "waits"));
}

TEST_F(RoomPanels, APlayerIsInvitedOrAskedForAPlace) {
  Give(User, Of<LevelComponent>(4));
  auto row = Make<EntryPopupView>([](auto&, GameObject& object) { Ui::OwnEntity(object); });
  IEntity& player = EntityOf(row->GetGameObject());
  // The handlers write their answers into the query itself, so it is read after Send returns. A
  // fresh query each time keeps old answers out.
  const auto ask = [&] {
    TriFlagQuery query;
    Send(query, player);
    return std::vector{query.First, query.Second, query.Third};
  };
  EXPECT_THAT(ask(), ElementsAre(true, false, false));
  Give(player, EntryOnlineMarker());
  EXPECT_THAT(ask(), ElementsAre(true, true, false));
  // A key other than RoomKey puts the player into a different room, which turns the second answer
  // off and the third on.
  player.JoinGroup<RoomGroupComponent>(RoomKey + 1);
  EXPECT_THAT(ask(), ElementsAre(true, false, true));
  player.RemoveComponentOf<RoomGroupComponent>();
  Open(BattleModeKind::Teams);
  Member(1), Member(2);
  EXPECT_THAT(ask(), ElementsAre(true, false, false));  // the own room is full
  Give(player, EntryInBattleMarker());
  EXPECT_THAT(ask(), ElementsAre(false, false, false));
}

TEST_F(RoomPanels, EveryMemberIsAskedForHisLevel) {
  Give(Open(BattleModeKind::Teams), Of<RequiredLevelComponent>(3));
  const auto check = [&] {
    MemberCheckEvent event;
    Send(event, *room);
    return event.Answer;
  };
  // With no members nobody can fail the check, so the answer is true.
  EXPECT_TRUE(check());
  Member(1, 3);
  EXPECT_TRUE(check());
  // Level 3 met the required 3 exactly and passed; of the two new members, level 2 is the one that
  // fails.
  Member(1, 2), Member(2, 9);
  Events.clear();
  EXPECT_FALSE(check());
  // One event goes to the room and one to each of its three members, so 1 + 3 = 4.
  EXPECT_EQ(Count("MemberCheckEvent"), 4);
}

TEST_F(RoomPanels, TheSecondClickOnARowChoosesIt) {
  SetText("roomLevels", "Levels "), SetText("roomLevelTooLow", "low");
  IEntity& row = EntityOf(Make({800, 40}, &EchoRow::Build)->GetGameObject());
  IEntity& other = EntityOf(Make({800, 40}, &EchoRow::Build)->GetGameObject());
  // The range holds a start and a length: {5, 3} covers 5, 6 and 7, while {5, 1} is shown as a
  // single level.
  row.AddComponentOf<EchoRangeComponent>([](auto& levels) { levels.Range = {5, 3}, levels.IsNotBelow = false; });
  other.AddComponentOf<EchoRangeComponent>([](auto& levels) { levels.Range = {5, 1}; });
  EXPECT_THAT(Texts("Levels"), ElementsAre("Levels 5-7", "Levels 5"));
  EXPECT_THAT(Texts("Warning"), ElementsAre("low"));
  // No row is clicked twice in succession here, because the click on the other row breaks the
  // pair.
  for (IEntity* clicked : {&row, &other, &row}) Send(RowSelectedEvent(), *clicked);
  EXPECT_EQ(Count("EchoMatchedEvent"), 0);
  // Together with the last click above these make three in a row on the same entity, yet they must
  // give one match and not two.
  for (int i = 0; i < 2; ++i) Send(RowSelectedEvent(), row);
  EXPECT_EQ(Count("EchoMatchedEvent"), 1);

  Send(EchoExpiredEvent(), row);
  Send(RowSelectedEvent(), row);
  EXPECT_EQ(Count("EchoMatchedEvent"), 1) << "it has folded up in between";
}

}  // namespace
}  // namespace game
