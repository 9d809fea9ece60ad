/*
 * Checks a swap that shows one object while it waits, then shows another and runs its action once,
 * and that decides by the user's balance whether a follow-up is requested or refused. The fixture
 * also has helpers that set up a room with members, a roster panel and owned items.
 */
#include "menus/rewards/follow_up_swap.h"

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

struct FollowUps : ModuleFixture {
  FollowUps() : ModuleFixture({"RosterSystem", "RosterVehicleSystem", "RoomInviteBadgeSystem", "FollowUpSystem"}) {
    User.AddComponentOf<CurrentUserComponent>();
    Map.AddComponentOf<NameTextComponent>().Text = "Dunes";
    Map.AddComponentOf<PictureKeyComponent>().Key = "Maps/Dunes";
    Room.AddOwnGroup<RoomGroupComponent>();
  }

  // These entities are made before the constructor body runs, which is why it can add components
  // to them.
  IEntity &User = World.Entity("user"), &Map = World.Entity("map"), &Room = World.Entity("room");
  Ref<RosterPanel> Panel;

  void OpenRoom(BattleModeKind mode, int players) {
    Room.AddComponentOf<RoomSettingsComponent>(
        [&](auto& room) { room.Settings = {.Mode = mode, .MapEntityId = Map.Id(), .PrimaryLimit = players}; });
  }
  void ShowPanel() { Panel = World.Make({1800, 900}, &RosterPanel::Build); }

  // A party of 0 means no party: the component is then left out rather than added with a zero id.
  IEntity& Member(const char* name, std::uint8_t side, EntityId party = 0, EntityId user = 0) {
    IEntity& member = World.Entity(name);
    member.JoinGroup<RoomGroupComponent>(Room);
    member.AddComponentOf<RoomMemberComponent>().UserId = user;
    if (party) member.AddComponentOf<RoomPartyComponent>().PartyId = party;
    SetSide(member, side);
    return member;
  }
  static void SetSide(IEntity& member, std::uint8_t side) {
    // The old side is removed first, so the same call serves both a new member and one that
    // changes sides.
    member.RemoveComponentIfPresent<TeamComponent>();
    member.AddComponentOf<TeamComponent>([&](auto& team) { team.Team = side; });
  }
  static std::string Names(const Ref<RowListView>& list) {
    std::string names;
    // A row without an entity adds "-", so free places stay visible in the joined names.
    for (auto& row : list->Rows()) names += row->Entity ? row->Entity->Name() : "-";
    return names;
  }

  // Makes an item as two entities, the market one with name and kind marker and the owned one with
  // the level. They are tied together twice, by MarketId and through the model, so both ways of
  // looking up the item agree.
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

TEST_F(FollowUps, AFollowUpRunsAfterItsDelay) {
  int runs = 0;
  auto swap = World.Make<FollowUpSwap>([&](FollowUpSwap& made, GameObject& object) {
    made.Waiting = Ui::Hidden(object, "Waiting"), made.Done = Ui::Child(object, "Done");
    made.Delay = 1;
    made.Action = [&] { ++runs; };
    Ui::OwnEntity(object);
  });
  // 0.8 seconds is short of the delay of 1; the further 0.4 brings the total to 1.2 and triggers
  // the swap. Waiting was built hidden, so the swap itself must have shown it.
  World.Run(0.8f);
  EXPECT_TRUE(IsShown(swap->Waiting) && !IsShown(swap->Done) && runs == 0);
  World.Run(0.4f);
  EXPECT_TRUE(!IsShown(swap->Waiting) && IsShown(swap->Done) && runs == 1);

  User.AddComponentOf<PrimaryBalanceComponent>();
  auto& balance = User.AddComponentOf<SecondaryBalanceComponent>();
  for (int amount : {0, 1}) {
    balance.Amount = amount;
    World.Engine().ScheduleEventOfType<FollowUpDecideFollowUpEvent>(*WidgetTree::EntityAround(*swap));
    // The counts add up over both passes: amount 0 causes the one refusal, and amount 1 adds a
    // request while the refusal count stays at 1.
    EXPECT_EQ(std::pair(World.Count("FollowUpRefusedEvent"), World.Count("FollowUpRequestedEvent")),
              std::pair(1, amount));
  }
}

}  // namespace
