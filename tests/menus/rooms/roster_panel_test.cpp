/*
 * Checks the roster panel of a room: its member lists, buttons, map picture, lock and the vehicle
 * of the user. The fixture owns a world with a user, a map and a room, and its helpers add
 * settings, members and items to them. ShowPanel must run before Panel is used, but it may come
 * before or after OpenRoom, and the tests use both orders. Most checks change a component or
 * delete an entity and then read the rows as a string of names.
 */
#include "menus/rooms/roster_panel.h"

#include "account/notices/request_events.h"
#include "menus/garage/item_details_panel.h"
#include "menus/items/item_owner_list.h"
#include "menus/rooms/room_code_panel.h"
#include "menus/upgrades/module_fixture.h"
#include "model/battle/team.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/graphics/sprite.h"
#include "platform/graphics/texture.h"
#include "ui/building/ui_ext.h"
#include "ui/building/ui_tree.h"
#include "ui/lists/entity_marks.h"
#include "ui/looks/entity_picture.h"
#include "ui/tooltips/tooltip.h"

namespace {

struct Roster : ModuleFixture {
  Roster() : ModuleFixture({"RosterSystem", "RosterVehicleSystem", "InviteListSystem", "FollowUpSystem"}) {
    User.AddComponentOf<CurrentUserComponent>();
    Map.AddComponentOf<NameTextComponent>().Text = "Dunes";
    Map.AddComponentOf<PictureKeyComponent>().Key = "Maps/Dunes";
    // Member joins the group of this entity, so the group has to exist before the first member is
    // made.
    Room.AddOwnGroup<RoomGroupComponent>();
  }

  // These are initialised after the base class and before the constructor body, which is why the
  // body can already add components to them.
  IEntity &User = World.Entity("user"), &Map = World.Entity("map"), &Room = World.Entity("room");
  Ref<RosterPanel> Panel;

  void OpenRoom(BattleModeKind mode, int players) {
    Room.AddComponentOf<RoomSettingsComponent>(
        [&](auto& room) { room.Settings = {.Mode = mode, .MapEntityId = Map.Id(), .PrimaryLimit = players}; });
  }
  void ShowPanel() { Panel = World.Make({1800, 900}, &RosterPanel::Build); }

  // A party of 0 means that no party component is added at all. The side is set last, so a member
  // already has its user and party when it appears on a side.
  IEntity& Member(const char* name, std::uint8_t side, EntityId party = 0, EntityId user = 0) {
    IEntity& member = World.Entity(name);
    member.JoinGroup<RoomGroupComponent>(Room);
    member.AddComponentOf<RoomMemberComponent>().UserId = user;
    if (party) member.AddComponentOf<RoomPartyComponent>().PartyId = party;
    SetSide(member, side);
    return member;
  }
  // The component is taken off and added again instead of being edited, so a change of side
  // reaches the systems as a removal and an addition. It also works for a member that has no side
  // yet.
  static void SetSide(IEntity& member, std::uint8_t side) {
    member.RemoveComponentIfPresent<TeamComponent>();
    member.AddComponentOf<TeamComponent>([&](auto& team) { team.Team = side; });
  }
  // Writes one entry for each row in display order, with a dash for an empty one. One member x in
  // a room for five gives "x----".
  static std::string Names(const Ref<RowListView>& list) {
    std::string names;
    for (auto& row : list->Rows()) names += row->Entity ? row->Entity->Name() : "-";
    return names;
  }

  // Makes a market item and the user's own copy of it, and returns the copy. The two are linked
  // twice, by the market id on the copy and through the item model. Callers that need the market
  // id read it from the link.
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

TEST_F(Roster, ModeWithoutSidesListsMembersByParty) {
  OpenRoom(BattleModeKind::FreeForAll, 5);
  Member("x", 1);
  ShowPanel();
  // The list has a row for each place in the room, whether it is taken or not.
  EXPECT_EQ(Names(Panel->FirstList), "x----");
  User.AddComponentOf<RoomPartyComponent>().PartyId = 7;
  IEntity &partner = Member("a", 2, 7), &stranger = Member("p", 1, 8);
  Member("b", 1, 7);
  const auto colourOf = [&](IEntity& member) {
    return Panel->FirstList->FindRow(member)->GetComponent<Image>()->Color();
  };
  // The user is in party 7 like the partner, so the partner's row is coloured differently from
  // that of party 8.
  EXPECT_NE(colourOf(partner), colourOf(stranger));
  // Members of one party must stand together and x, who has none, comes after the parties. The
  // order of the parties and of the members within one is left open.
  EXPECT_THAT(Names(Panel->FirstList), testing::AnyOf("abpx-", "bapx-", "pabx-", "pbax-"));
  EXPECT_EQ(Panel->FirstList->CounterText->Content(), "4 / 5");
  // Five rows of 68 and a gap of 20 put the footer at -360.
  EXPECT_EQ(PlaceOf(Panel->FirstList->Footer).Y, -(5 * 68 + 20));
  EXPECT_TRUE(Panel->JoinButton->Interactable());

  // The first of these takes the fifth and last place, so the second finds no row.
  IEntity &last = Member("y", 1), &surplus = Member("z", 1);
  EXPECT_FALSE(Panel->JoinButton->Interactable() || Panel->FirstList->FindRow(surplus) ||
               IsShown(Panel->SecondSideRoot));
  World.Engine().DeleteEntity(last);
  EXPECT_TRUE(Panel->FirstList->AddButton->Interactable());
}

TEST_F(Roster, RosterUpdatesWhenDataArrivesLater) {
  OpenRoom(BattleModeKind::FreeForAll, 3);
  ShowPanel();
  IEntity &partner = Member("a", 1), &own = Member("o", 1, 7, User.Id());
  const auto& list = Panel->FirstList;
  const auto looksLikeOwn = [&] {
    return list->FindRow(partner)->GetComponent<Image>()->Color() == list->FindRow(own)->GetComponent<Image>()->Color();
  };
  EXPECT_FALSE(looksLikeOwn());
  // The user and the partner get the same party only now, after the rows exist, so the colours
  // have to be worked out again.
  for (IEntity* entity : {&partner, &User})
    entity->AddComponentOf<RoomPartyComponent>([](auto& party) { party.PartyId = 7; });
  EXPECT_TRUE(looksLikeOwn());
  // Regrouping must move the row of this member and not add a second one.
  EXPECT_EQ(std::ranges::count(Names(list), 'a'), 1);

  EXPECT_FALSE(IsShown(list->AddButton));
  Room.AddComponentOf<RoomOwnerMarker>();
  EXPECT_TRUE(IsShown(list->AddButton));
  Room.RemoveComponentOf<RoomOwnerMarker>();
  EXPECT_FALSE(IsShown(list->AddButton));

  // Two members in a room for three leave the last row empty, so it is the one that can offer a
  // place.
  const auto offersPlace = [&] { return IsShown(list->Rows().back()->Placeholder); };
  EXPECT_TRUE(offersPlace());
  Room.AddComponentOf<ProgressStartedMarker>();
  EXPECT_FALSE(offersPlace());
}

TEST_F(Roster, HugeLimitFromTheServerCreatesOnlyAHundredRows) {
  OpenRoom(BattleModeKind::FreeForAll, std::numeric_limits<std::int32_t>::max());
  ShowPanel();
  // The number of rows is capped. Without the cap the panel would try to build more than two
  // billion of them.
  EXPECT_EQ(Panel->FirstList->Rows().size(), 100u);
}

TEST_F(Roster, MemberWhoChangesSidesMovesToTheOtherList) {
  ShowPanel();
  Room.AddComponentOf<RoomOwnerMarker>();
  OpenRoom(BattleModeKind::Teams, 4);
  IEntity& own = Member("o", 2, 0, User.Id());
  // Four places are split into two lists of two rows. Side 2 fills the first list, and side 1
  // fills the second.
  EXPECT_EQ(Names(Panel->FirstList) + Names(Panel->SecondList), "o---");
  const EntityId hull = Owned("Otto", true).GetComponentOf<ItemLinkComponent>().MarketId;
  // Both entries name the same item, so one owned item is enough to fill the row's details.
  own.AddComponentOf<ItemPairComponent>([&](auto& items) { items.First = items.Second = hull; });
  SetSide(own, 1);
  World.Frame();
  EXPECT_EQ(Names(Panel->FirstList) + Names(Panel->SecondList), "--o-");
  auto row = Panel->SecondList->FindRow(own);
  // The member carries the row that shows it as a component, so after the move this must be the
  // row in the second list.
  EXPECT_EQ(own.TryGetComponentOf<EntityStatusSlotView>(), row.Pointer());
  EXPECT_EQ(row->TextA->Content(), "Otto");
  EXPECT_TRUE(row->Card && IsShown(row->Icon) && !row->ActionButton->Interactable());
  EXPECT_TRUE(IsShown(Panel->SecondList->AddButton) && !IsShown(Panel->FirstList->AddButton));

  UiExt::SetActive(Panel, false);
  // A hidden panel has to take its rows off the members, or they would keep pointing to rows that
  // are no longer in use. Showing it again links them anew.
  EXPECT_FALSE(own.HasComponentOf<EntityStatusSlotView>());
  UiExt::SetActive(Panel, true);
  EXPECT_EQ(Names(Panel->SecondList), "o-");
  EXPECT_EQ(own.TryGetComponentOf<EntityStatusSlotView>(), Panel->SecondList->FindRow(own).Pointer());
}

TEST_F(Roster, ShowsTheMapTheLockAndTheVehicle) {
  OpenRoom(BattleModeKind::Teams, 4);
  IEntity &hull = Owned("Otto", true), &gun = Owned("Gun", false), &vehicle = World.Entity("vehicle");
  hull.AddComponentOf<FlaggedMarker>();
  ShowPanel();
  // The hull was marked before the panel was built and the weapon after it, so both the first fill
  // and a later update are tested.
  gun.AddComponentOf<FlaggedMarker>();
  EXPECT_EQ(Panel->Title->Content() + Panel->Hull.Name->Content() + Panel->Weapon.Name->Content(), "DunesOttoGun");
  EXPECT_FALSE(Panel->Hull.Skins->GetComponent<Button>()->Interactable()) << "the player has no skins";
  EXPECT_EQ(World.Count("OwnedAssetRequest"), 1);
  // The picture arrives after the panel is shown, and the sprite has to cover the whole texture.
  Map.AddComponentOf<LoadedPictureComponent>([](auto& loaded) { loaded.Asset = New<Texture2D>(256, 128); });
  EXPECT_EQ(Panel->Picture->Sprite()->Rect(), Rect(0, 0, 256, 128));
  EXPECT_TRUE(IsShown(Panel->LockObject));
  Room.AddComponentOf<RoomOpenMarker>();
  EXPECT_FALSE(IsShown(Panel->LockObject));

  vehicle.AddComponentOf<OwnerEntryComponent>(
      [&](auto& entry) { entry.Name = "Scout", entry.FirstId = hull.Id(), entry.SecondId = gun.Id(); });
  // Cleared so that the count below covers just the choice made from the list.
  World.Events.clear();
  World.Frame();  // the list appears with the first vehicle
  // The first click opens the list and the second one picks its row.
  World.ClickOn(Panel->HolderList);
  World.ClickOn(Panel->HolderList->GetComponentInChildren<VirtualListRow>());
  EXPECT_EQ(Panel->HolderList->Label->Content(), "Scout");
  EXPECT_EQ(World.Count("ItemSelectedEvent"), 1);
  // With its last vehicle gone the list has nothing to offer and is hidden.
  World.Engine().DeleteEntity(vehicle);
  EXPECT_FALSE(IsShown(Panel->HolderList));
}

}  // namespace
