/*
 * Checks the rows of the roster lists and what surrounds them: the state label of each member, the
 * profile button of a user and the answers for the player menu. Members are created and changed
 * through the shared room fixture, and the tests read the labels back in display order. Some
 * members exist before the list is built and others come later, since rows have to appear in both
 * cases.
 */
#include "menus/rooms/roster_rows.h"

#include "menus/players/friend_popup.h"
#include "menus/players/friend_rows.h"
#include "menus/rooms/room_fixture.h"
#include "platform/ui/text.h"
#include "ui/building/ui_tree.h"
#include "ui/menu/view_queries.h"

namespace game {
namespace {

struct RosterRowLists : RoomFixture {
  RosterRowLists()
      : RoomFixture({"RosterRowSpawnSystem", "RosterPanelSystem", "RosterQuerySystem", "RosterLabelSystem"}) {}
};

TEST_F(RosterRowLists, ListShowsOnlyMembersOfItsSide) {
  Open(BattleModeKind::Teams);
  IEntity& leader = Member(1);
  Give(leader, MemberLeadsMarker());
  Make({400, 400}, [](GameObject& object) { return RosterRows::Build(object, 1); });
  IEntity& second = Member(1);
  Member(2);
  EXPECT_THAT(Texts("State"), ElementsAre("leads", "waits"));
  Give(second, MemberReadyMarker());
  Engine().DeleteEntity(leader);
  EXPECT_THAT(Texts("State"), ElementsAre("ready"));
  Member(1);  // reuses the row of the former leader
  EXPECT_THAT(Texts("State"), testing::UnorderedElementsAre("ready", "waits"));
}

TEST_F(RosterRowLists, LabelsFollowAChangeOfTheLeader) {
  Open(BattleModeKind::Teams);
  IEntity &first = Member(1), &second = Member(1);
  Give(first, MemberLeadsMarker(), MemberReadyMarker());
  // Built without a side, unlike the list in the test above.
  Make({400, 400}, [](GameObject& object) { return RosterRows::Build(object); });
  // The new leader is marked before the old one loses the marker, so for a moment there are two.
  // The old leader must then fall back to "ready", because that marker was there all along.
  Give(second, MemberLeadsMarker());
  first.RemoveComponentOf<MemberLeadsMarker>();
  EXPECT_THAT(Texts("State"), ElementsAre("ready", "leads"));
}

TEST_F(RosterRowLists, MemberWhoWillWatchIsNotCalledReady) {
  // The shared fixture sets no text for this state, so it is added here.
  SetText("room.member.watching", "watches");
  Open(BattleModeKind::Teams);
  IEntity& guest = Member(1);
  Make({400, 400}, [](GameObject& object) { return RosterRows::Build(object); });
  Give(guest, MemberWatchesMarker());
  EXPECT_THAT(Texts("State"), ElementsAre("watches"));
  guest.RemoveComponentOf<MemberWatchesMarker>();
  Give(guest, MemberReadyMarker());
  EXPECT_THAT(Texts("State"), ElementsAre("ready"));
}

TEST_F(RosterRowLists, ProfileButtonIsEnabledAgainAfterTheRoom) {
  const auto label = View<ServiceTextLabel>("User", [](ServiceTextLabel& user, GameObject& object) {
    user.NameText = Ui::Label(object, "Name");
    user.InteractiveObject = Ui::AddButton(object, "Profile")->GetGameObject();
  });
  const auto isOpen = [&] { return label->InteractiveObject->GetComponent<Button>()->Interactable(); };
  Open(BattleModeKind::Teams);
  EXPECT_FALSE(isOpen());
  label->GetGameObject()->SetActive(false);
  // The room goes away while the label is hidden, so the button has to be brought up to date when
  // the label is shown again.
  Engine().DeleteEntity(*room);
  label->GetGameObject()->SetActive(true);
  EXPECT_TRUE(isOpen());
}

TEST_F(RosterRowLists, MenuOffersAnInvitationOrARequestForAPlace) {
  Give(User, Of<LevelComponent>(4));
  auto row = Make<EntryPopupView>([](auto&, GameObject& object) { Ui::OwnEntity(object); });
  IEntity& player = EntityOf(row->GetGameObject());
  // Sends a fresh query and returns the three answers that the handlers wrote into it.
  const auto ask = [&] {
    TriFlagQuery query;
    Send(query, player);
    return std::vector{query.First, query.Second, query.Third};
  };
  EXPECT_THAT(ask(), ElementsAre(true, false, false));
  Give(player, EntryOnlineMarker());
  EXPECT_THAT(ask(), ElementsAre(true, true, false));
  player.JoinGroup<RoomGroupComponent>(RoomKey + 1);
  EXPECT_THAT(ask(), ElementsAre(true, false, true));
  // Leaving the other room comes first, so that the next answers depend on the user's own room
  // alone.
  player.RemoveComponentOf<RoomGroupComponent>();
  Open(BattleModeKind::Teams);
  Member(1), Member(2);
  EXPECT_THAT(ask(), ElementsAre(true, false, false));  // the user's room is full
  Give(player, EntryInBattleMarker());
  EXPECT_THAT(ask(), ElementsAre(false, false, false));
}

}  // namespace
}  // namespace game
