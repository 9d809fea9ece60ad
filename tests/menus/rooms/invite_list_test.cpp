#include "menus/rooms/invite_list.h"

#include "menus/players/friend_relations.h"
#include "menus/rooms/battle_room_settings.h"
#include "menus/rooms/roster_panel.h"
#include "menus/upgrades/module_fixture.h"
#include "model/battle/team.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "ui/building/ui_tree.h"
#include "ui/looks/entity_picture.h"

namespace {

struct InvitableFriends : ModuleFixture {
  InvitableFriends()
      : ModuleFixture({"RosterSystem", "RosterVehicleSystem", "RoomInviteBadgeSystem", "InviteListSystem"}) {
    User.AddComponentOf<CurrentUserComponent>();
    Map.AddComponentOf<NameTextComponent>().Text = "Dunes";
    Map.AddComponentOf<PictureKeyComponent>().Key = "Maps/Dunes";
    Room.AddOwnGroup<RoomGroupComponent>();
  }

  IEntity &User = World.Entity("user"), &Map = World.Entity("map"), &Room = World.Entity("room");
  Ref<RosterPanel> Panel;

  void OpenRoom(BattleModeKind mode, int players) {
    Room.AddComponentOf<RoomSettingsComponent>(
        [&](auto& room) { room.Settings = {.Mode = mode, .MapEntityId = Map.Id(), .PrimaryLimit = players}; });
  }
  void ShowPanel() { Panel = World.Make({1800, 900}, &RosterPanel::Build); }

  IEntity& Member(const char* name, std::uint8_t side, EntityId party = 0, EntityId user = 0) {
    IEntity& member = World.Entity(name);
    member.JoinGroup<RoomGroupComponent>(Room);
    member.AddComponentOf<RoomMemberComponent>().UserId = user;
    if (party) member.AddComponentOf<RoomPartyComponent>().PartyId = party;
    SetSide(member, side);
    return member;
  }
  static void SetSide(IEntity& member, std::uint8_t side) {
    member.RemoveComponentIfPresent<TeamComponent>();
    member.AddComponentOf<TeamComponent>([&](auto& team) { team.Team = side; });
  }
  static std::string Names(const Ref<RowListView>& list) {
    std::string names;
    for (auto& row : list->Rows()) names += row->Entity ? row->Entity->Name() : "-";
    return names;
  }

  IEntity& Owned(const char* name, bool isHull) {
    IEntity &market = World.Entity(name), &owned = World.Entity("owned");
    market.AddComponentOf<ItemTextComponent>().Name = name;
    market.AddComponentOf<ItemDetailsComponent>().Caption = "light";
    isHull ? market.AddComponentIfAbsent<LinkKindMarker1>() : market.AddComponentIfAbsent<LinkKindMarker0>();
    owned.AddComponentOf<ItemLinkComponent>().MarketId = market.Id();
    owned.AddComponentOf<LevelComponent>();
    auto model = Models->Get<ItemModelAccessors>(market.Id());
    model->SetMarketEntity(market.Share());
    model->OwnedItem = owned.Share();
    return owned;
  }
};

TEST_F(InvitableFriends, FriendsOutsideOfTheRoomAreListedByName) {
  auto befriend = [&](const char* name, bool isInRoom = false) {
    IEntity& player = World.Entity(name);
    if (isInRoom) Member(name, 1, 0, player.Id());
    player.AddComponentOf<NameTextComponent>().Text = name;
    player.AddComponentOf<AcceptedEntryMarker>();
    return &player;
  };
  IEntity* zoe = befriend("Zoe");
  auto list = World.Make({400, 400}, [](GameObject& object) {
    Ui::OwnEntity(object);
    return InviteList::Build(object);
  });
  IEntity* ann = befriend("ann");
  befriend("Max", true);
  EXPECT_THAT(TextsIn(list->Container), ElementsAre("ann", "Zoe"));
  World.Engine().DeleteEntity(*zoe);
  EXPECT_FALSE(IsShown(list->EmptyState));
  ann->RemoveComponentOf<AcceptedEntryMarker>();
  EXPECT_TRUE(IsShown(list->EmptyState));
}

}  // namespace
