/*
 * Checks the list of friends who can be invited to a room. A friend is a player with
 * AcceptedEntryMarker, and a separate member entity in the room's group takes that player off the
 * list for as long as it exists. An invitation locks the friend's button until the player refuses
 * or enough time has passed without an answer.
 */
#include "menus/rooms/invite_list.h"

#include "account/notices/request_events.h"
#include "menus/players/friend_relations.h"
#include "menus/upgrades/module_fixture.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/ui/button.h"
#include "ui/building/ui_tree.h"

namespace {

struct InvitableFriends : ModuleFixture {
  InvitableFriends() : ModuleFixture({"InviteListSystem", "InvitationSystem"}) {
    World.Entity("user").AddComponentOf<CurrentUserComponent>();
    Room.AddOwnGroup<RoomGroupComponent>();
  }
  IEntity& Room = World.Entity("room");

  IEntity& Befriend(const char* name, bool isInRoom = false) {
    IEntity& player = World.Entity(name);
    // Joining comes before the friend marker, so the player is already in the room when the list
    // first hears of the friend.
    if (isInRoom) Join(player);
    player.AddComponentOf<NameTextComponent>().Text = name;
    player.AddComponentOf<AcceptedEntryMarker>();
    return player;
  }
  IEntity& Join(const IEntity& player) {
    IEntity& member = World.Entity("member");
    member.JoinGroup<RoomGroupComponent>(Room);
    member.AddComponentOf<RoomMemberComponent>([&](auto& joined) { joined.UserId = player.Id(); });
    return member;
  }
};

TEST_F(InvitableFriends, FriendsOutsideOfTheRoomAreListedByName) {
  IEntity& zoe = Befriend("Zoe");
  auto list = World.Make({400, 400}, [](GameObject& object) {
    Ui::OwnEntity(object);
    return InviteList::Build(object);
  });
  const auto all = list->GetTransform()->Find("InviteAll")->GetComponent<Button>();
  IEntity& ann = Befriend("ann");
  Befriend("Max", true);
  // Capital letters do not count in the order: a plain comparison of characters would put Zoe
  // before ann. Max is in the room and is left out.
  EXPECT_THAT(TextsIn(list->Container), ElementsAre("ann", "Zoe"));
  IEntity& member = Join(ann);
  EXPECT_THAT(TextsIn(list->Container), ElementsAre("Zoe"));
  World.Engine().DeleteEntity(member);
  EXPECT_THAT(TextsIn(list->Container), ElementsAre("ann", "Zoe"));
  all->OnClick.Invoke();
  EXPECT_FALSE(all->Interactable()) << "all friends have an invitation";
  InvitationAnsweredEvent refusal;
  refusal.Player = ann.Id();
  World.Engine().ScheduleEvent(refusal, ann);
  EXPECT_TRUE(all->Interactable());
  // Forgets the first two invitations, so the count covers the second press alone.
  World.Events.clear();
  all->OnClick.Invoke();
  EXPECT_EQ(World.Count("EntryInviteEvent"), 1) << "Zoe has not answered yet";
  World.Engine().ScheduleEvent(refusal, ann);
  // Zoe's invitation was still open; once she is gone, only ann is left, who has refused and can
  // be invited again.
  World.Engine().DeleteEntity(zoe);
  EXPECT_TRUE(all->Interactable() && !IsShown(list->EmptyState));
  ann.RemoveComponentOf<AcceptedEntryMarker>();
  EXPECT_TRUE(IsShown(list->EmptyState));
  EXPECT_FALSE(all->Interactable()) << "no friend is left to invite";
}

TEST_F(InvitableFriends, ReopenedPageOffersAnInvitedFriendOnlyIfTheServerStaysSilent) {
  Befriend("Ann");
  auto list = World.Make({400, 400}, [](GameObject& object) {
    Ui::OwnEntity(object);
    return InviteList::Build(object);
  });
  // Finds the button anew on each call, since the rows may be rebuilt when the page opens again.
  const auto canInvite = [&] { return list->Container->GetComponentInChildren<Button>()->Interactable(); };
  ASSERT_TRUE(canInvite());
  list->Container->GetComponentInChildren<Button>()->OnClick.Invoke();
  for (bool isOpen : {false, true}) {
    list->GetGameObject()->SetActive(isOpen);
    // Three seconds closed and three open are not enough to free the button; five more are.
    World.Run(3);
  }
  EXPECT_FALSE(canInvite());
  World.Run(5);
  EXPECT_TRUE(canInvite());
}

}  // namespace
