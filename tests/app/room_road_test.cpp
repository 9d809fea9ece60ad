/*
 * Plays through the battle rooms of the menus as a user would: buttons are clicked by path, the
 * game runs on, and then texts, rows and entities are checked. Each test gets its own game with a
 * practice server, and starts on the screen behind the battle button. RoomDesk adds answers on the
 * server's side and notes who was invited, while the tests reach it through a static pointer.
 * Requests and answers need running time, so a check follows a wait or a short run. Most waits
 * that later lines depend on are asserted, because those lines use the objects that the wait has
 * found.
 */
#include <gtest/gtest.h>

#include "app/game_run.h"
#include "battle/teams/hostility.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/world/battle_progress.h"
#include "menus/competitions/timed_entries_panel.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/target_options.h"
#include "menus/results/team_colours.h"
#include "menus/rooms/room_choice.h"
#include "menus/rooms/room_code_panel.h"
#include "menus/rooms/roster_panel.h"
#include "model/battle/mode_rules.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/items/item_components.h"
#include "model/items/item_events.h"
#include "model/rooms/battle_room_settings.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/machine/cursor.h"
#include "platform/machine/testing.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text.h"
#include "practice/practice_party.h"
#include "practice/practice_stock.h"
#include "ui/input/answer_wait.h"
#include "ui/looks/ui_surface.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/popups/hover_list_panel.h"
#include "ui/text/text_label_adapter.h"
#include "ui/text_input/input_field_adapter.h"

namespace game {
namespace {

using test::GameRun;

/// Opens another player's room with a code, and lets guests join the user's room.
class RoomDesk : public PracticeDesk {
 public:
  // Each new desk puts itself here, so a test reaches the desk of its own practice server. It has
  // to be read after the fixture has been built.
  static inline RoomDesk* Latest = nullptr;

  // Names in the order of the invitations, with repeats. A test can therefore tell a second
  // invitation of the same friend from none.
  std::vector<std::string> Invited;

  // The invitation handler is registered for every desk, while the handlers for codes wait for
  // SellCodes. The name is looked up through the id of the first target, so an invitation must
  // have a target with a name.
  explicit RoomDesk(PracticePlayer& player) : PracticeDesk(player) {
    Latest = this;
    Answer<EntryInviteEvent>([this](auto&, const Targets& targets) {
      Invited.push_back(Client.Get(targets.at(0)->Id()).GetComponentOf<NameTextComponent>().Text);
    });
  }

  /// Lets players join the room with its code, after the owner has paid for the code.
  void SellCodes() {
    // Only the number 802 opens a room. Any other code gets the refusal and nothing is shared. For
    // 802 the room has to be admitted first, because the price is added to the shared entity that
    // Client.Get looks up.
    Answer<RoomCodeEnteredEvent>([this](auto& entered, const Targets&) {
      if (entered.Code != Room) return Client.Send(Make<RoomUnknownEvent>(), {&Player.User()});
      Admit({.MapEntityId = Map, .PrimaryLimit = 4});
      Client.Add(Client.Get(Room), Make<RoomCodePriceComponent>([](auto& code) { code.Price = 100; }));
    });
    Answer<RoomOpenRequestEvent>(
        [this](auto&, const Targets& targets) { Client.Add(Client.Get(targets.at(0)->Id()), Make<RoomOpenMarker>()); });
  }

  // Takes away the three rooms of the practice list by their ids. The room that the user has
  // opened, 850, is not touched.
  void CloseTheRoomsOfOthers() {
    for (EntityId room : {881, 882, 883}) Client.Unshare(room);
  }

  // Hands the leave event straight to the server's side, as if it had come from the user. The room
  // thus ends without a click, even while another panel covers the leave button.
  void EndTheRoom() { Client.OnEvent(*Make<RoomLeaveEvent>(), {Client.Get(OwnRoom).Share()}); }

  /// Adds a guest. The entity with the guest's name arrives later.
  void JoinAs(const char* name) {
    // The member and the user are two entities: member 860 points to user 861 by UserId. The
    // member is shared first, so there is a moment in which it refers to a user without a name.
    Player.Share(Guest, "member",
                 {std::make_shared<RoomGroupComponent>(OwnRoom), Make<TeamComponent>(),
                  Make<RoomMemberComponent>([](auto& member) { member.UserId = Guest + 1; })});
    Player.Share(Guest + 1, "player", {Make<NameTextComponent>([&](auto& text) { text.Text = name; })});
  }

 private:
  static constexpr EntityId Map = 600, Room = 802, Member = 803, Guest = 860, OwnRoom = 850;

  // Shares the room before its member. Both carry a RoomGroupComponent with the id 802, which is
  // what ties them together.
  void Admit(const BattleRoomSettings& settings) {
    Player.Share(Room, "room",
                 {std::make_shared<RoomGroupComponent>(Room),
                  Make<RoomSettingsComponent>([&](auto& room) { room.Settings = settings; })});
    // This member carries the user's own id, which makes the user, and not some guest, the one who
    // has entered the room.
    Player.Share(Member, "member",
                 {std::make_shared<RoomGroupComponent>(Room), Make<TeamComponent>(),
                  Make<RoomMemberComponent>([](auto& member) { member.UserId = PracticePlayer::UserId; })});
  }
};
PRACTICE_DESK(90, RoomDesk);

class RoomRoad : public testing::Test {
 protected:
  // Leaves each test on the battle screen. The check is an EXPECT because the ASSERT macros of
  // GoogleTest return from the function and cannot be used in a constructor. After a failure here
  // the test body still runs.
  RoomRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
    game.Click("Bar/Battle");
  }

  // False if the roster does not appear within the limit or if the list of rooms is still shown
  // beside it. Callers assert the result, since they go on to use buttons and panels of the
  // roster.
  bool RosterShows() {
    if (!game.Until([] { return GameRun::Shown("Roster") != nullptr; }, 300)) return false;
    game.Look("roster", 0.5f);
    return !GameRun::Shown("RoomList/Rooms");
  }

  // Must stay above the game, which is constructed from it. Members are built in the order of
  // declaration and destroyed in reverse, so the machine also outlives the game.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(RoomRoad, PlayerJoinsAndLeavesARoomFromTheList) {
  game.Click("Rooms/List");
  game.Click("Content/Card");
  EXPECT_EQ(GameRun::TextOf("Details/Title"), "PRACTICE GROUND - Teams");
  game.Look("room-details");
  Click(GameRun::Shown("RoomList/Rooms")->GetComponent<TimedEntriesPanel>()->JoinButton->GetGameObject());
  ASSERT_TRUE(RosterShows());
  EXPECT_EQ(GameRun::TextOf("Room/Title"), "Practice ground");
  // The event goes to the room's entity and not through a button. Its effect is seen on the user,
  // whose awaited entries must then contain the room 802.
  EntityLookup::GetEntityById(802).ScheduleEvent(*std::make_shared<EntityActionFifthEvent>());
  game.Run(0.5f);
  EXPECT_TRUE(CurrentUser::Required().GetComponentOf<EntryListsComponent>().AwaitingIds.Contains(802));

  // A refused request leaves the player in the room with a message. Going home and back through
  // the corner button must bring the roster without that old message.
  game.Click("Choice/Watch");
  EXPECT_TRUE(game.Until([] { return GameRun::Shown("Controls/Refusal") != nullptr; }, 300));
  EXPECT_EQ(GameRun::TextOf("Controls/Refusal"), "There is nobody to watch.");
  game.Click("Bar/Home");
  game.Click("Corner/InRoom");
  ASSERT_TRUE(RosterShows());
  EXPECT_FALSE(GameRun::Shown("Controls/Refusal"));
  game.Click("Choice/Leave");
  EXPECT_TRUE(game.Until([] { return GameRun::Shown("Content/Card") && !GameRun::Shown("Roster"); }, 300));
  // The order matters: the list first has to show a card again after leaving, and only then are
  // the rooms withdrawn. This proves that the notice for an empty list comes from the change and
  // was not there before.
  RoomDesk::Latest->CloseTheRoomsOfOthers();
  EXPECT_TRUE(game.Until([] { return GameRun::Shown("Rooms/Nothing") != nullptr; }, 300));
}

TEST_F(RoomRoad, BattleOfARoomBeginsAfterTheGuestIsReady) {
  game.Click("Rooms/List");
  const auto rooms = GameRun::Shown("RoomList/Rooms")->GetComponent<TimedEntriesPanel>();
  // Chooses the entry by its id instead of by its card, as the test needs the room whose mode has
  // no sides. The short run lets the details follow the choice.
  rooms->SelectEntry(883);
  game.Run(0.3f);
  EXPECT_EQ(GameRun::TextOf("Details/Title"), "PRACTICE GROUND - Free for all");
  Click(rooms->JoinButton->GetGameObject());
  ASSERT_TRUE(RosterShows());
  EXPECT_FALSE(GameRun::Shown("Choice/FirstSide")) << "the mode has no sides";
  EXPECT_EQ(GameRun::TextOf("StartHint"), "Choose your place. The leader starts the battle.");
  // Being ready is not enough to start at once. The roster must still be there after a run of 1,
  // and only the longer wait below sees the battle begin, with the mode of the room.
  game.Click("Choice/Play");
  game.Run(1);
  EXPECT_TRUE(GameRun::Shown("Roster")) << "the battle does not begin by surprise";
  game.Look("ready-in-room");
  ASSERT_TRUE(game.Until([] { return !IEngine::Select<NodeWith<BattleStartedComponent>>().empty(); }));
  EXPECT_EQ(machine.Server.Player().LastRules().Mode, BattleModeKind::FreeForAll);
}

TEST_F(RoomRoad, ChoosingAHullPaintInARoomKeepsTheWeaponPaint) {
  // The paint is handed over before the room opens, so that the popup has a second entry to
  // choose. With the index 1 below, the test depends on the order of the entries.
  machine.Server.Player().Desk<PracticeStock>().Give(PracticeStock::Forest, 1);
  game.Click("Rooms/New");
  game.Click("Value/Create");
  ASSERT_TRUE(RosterShows());
  game.Click("Hull/Looks/Paints/Value");
  Click(GameRun::Shown("Hull/Looks/Paints/Value/Popup")->GetComponentsInChildren<Button>().at(1)->GetGameObject());
  game.Run(0.5f);
  EXPECT_TRUE(
      EntityLookup::GetEntityById(PracticeStock::OwnedOf(PracticeStock::Forest)).HasComponentOf<FlaggedMarker>());
  EXPECT_EQ(GameRun::TextOf("Hull/Looks/Paints/Value/Label"), "Forest");
  EXPECT_EQ(GameRun::TextOf("Weapon/Looks/Paints/Value/Label"), "Like the hull");
}

TEST_F(RoomRoad, NewRoomShowsThePlayersVehicle) {
  game.Click("Rooms/New");
  game.Click("Value/Create");
  ASSERT_TRUE(RosterShows());
  EXPECT_EQ(GameRun::TextOf("Room/Hull/Name"), "Light hull");
  EXPECT_EQ(GameRun::TextOf("Room/Weapon/Name"), "Light gun");
  EXPECT_EQ(GameRun::TextOf("SubjectPopup (copy)/Name"), "player");
  // The owner of a new room begins in the second list. There is just one member at this point, so
  // First() can only be the owner.
  EXPECT_TRUE(GameRun::Shown("Roster")->GetComponent<RosterPanel>()->SecondList->FindRow(
      IEngine::Select<NodeWith<RoomMemberComponent>>().First()));

  // The hull has to reach the game before it can be mounted, hence the run between giving it and
  // looking up its entity. The mounting is then checked on the pair of items and not on a label.
  machine.Server.Player().Desk<PracticeStock>().Give(PracticeStock::MediumHull, 1);
  game.Run(0.5f);
  MountItemEvent mount;
  EntityLookup::GetEntityById(PracticeStock::OwnedOf(PracticeStock::MediumHull)).ScheduleEvent(mount);
  game.Run(0.5f);
  game.Look("other-vehicle");
  EXPECT_EQ(IEngine::Select<NodeWith<ItemPairComponent>>().First().GetComponentOf<ItemPairComponent>().First,
            PracticeStock::MediumHull);
}

TEST_F(RoomRoad, OwnerReturnsToTheRoomAfterApplyingTheSameRules) {
  for (const char* button : {"Rooms/New", "Value/Create"}) game.Click(button);
  ASSERT_TRUE(RosterShows());
  // The form is applied without any change. The player must get back to the roster even though the
  // rules that are sent equal those that the room already has.
  for (const char* button : {"Bar/Battle", "Rooms/New", "Value/Edit"}) game.Click(button);
  EXPECT_TRUE(RosterShows());
}

TEST_F(RoomRoad, MemberOfARoomHasANameAndAMenu) {
  game.Click("Rooms/New");
  game.Click("Value/Create");
  ASSERT_TRUE(RosterShows());
  RoomDesk::Latest->JoinAs("Bartholomew.the.Great");
  // The path runs through the row of a member whose user was shared after the member itself. The
  // full name in the opened menu shows that the name has found its way into the row.
  game.Click("MemberRow (copy)/Content/Action");
  EXPECT_EQ(GameRun::TextOf("MemberRow (copy)/Content/Member/SubjectPopup (copy)/Name"), "Bartholomew.the.Great");
  game.Click("PlayerMenu (copy)/Befriend");
}

TEST_F(RoomRoad, RoomButtonsChangeTheSideAndStartTheBattle) {
  // Both modes go through the same steps in one game. The second visit also shows that a room can
  // be opened and played after an earlier one has been left.
  for (int visit = 0; visit < 2; ++visit) {
    BattleRoomRequestEvent request;
    const BattleModeKind mode = visit == 0 ? BattleModeKind::Teams : BattleModeKind::Flags;
    // PrimaryLimit is the number of vehicles in the battle: the 4 given here comes back below as
    // four entities with health.
    request.Settings = {.Mode = mode, .MapEntityId = 600, .PrimaryLimit = 4, .SecondaryLimit = 10};
    ScreenStateManager::Instance()->GoToState(ScreenState::RoomForm, false);
    CurrentUser::Required().ScheduleEvent(request);
    ASSERT_TRUE(RosterShows());
    const auto roster = GameRun::Shown("Roster")->GetComponent<RosterPanel>();
    // The owner starts in the second list, and every round ends with a change of side. Three
    // changes take the team from 1 to 2, back to 1 and to 2 again, which is why team 2 is expected
    // in the battle.
    for (const auto& list : {roster->SecondList, roster->FirstList, roster->SecondList}) {
      EXPECT_TRUE(list->FindRow(IEngine::Select<NodeWith<RoomMemberComponent>>().First()));
      // The colours belong to the list that holds the player at the moment. Both lists must
      // therefore be able to take the friendly colour, depending on where the player stands.
      const auto& colours = list == roster->FirstList ? roster->FirstColours : roster->SecondColours;
      for (const auto& part : colours)
        EXPECT_EQ(part->Color(), UiSurface::Friend) << "the own side has the same colour as in the battle";
      game.Click("Actions/ChangeSide");
      game.Run(0.5f);
    }
    game.Click("Actions/Start");
    ASSERT_TRUE(game.Until([] { return !GameRun::Shown("Bar/Home"); }, 300));
    ASSERT_TRUE(game.Until([] { return !IEngine::Select<NodeWith<BattleStartedComponent>>().empty(); }));
    const IEntity& own = IEngine::Select<NodeWith<LocalPlayerComponent>>().First();
    EXPECT_EQ(own.GetComponentOf<TeamComponent>().Team, 2) << "the side that the player has chosen";
    game.Run(7);
    game.Look("battle-red");
    EXPECT_EQ(IEngine::Select<NodeWith<ObjectiveModeMarker>>().size(), mode == BattleModeKind::Flags ? 1u : 0u);
    EXPECT_EQ(IEngine::Select<NodeWith<HealthComponent>>().size(), 4u) << "the number that the player has chosen";
    // Moves the clock instead of playing for that long. The run after each step lets the game
    // notice the end of the regular time before the extra time is skipped as well.
    for (const double time : {600, 60}) {  // the second one is the extra time for equal scores
      machine.Now += time;
      game.Run(0.5f);
    }
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("Result/Earnings") != nullptr; }));
    game.Click("Buttons/Leave");
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
    // After the first battle the room is still there and has to be left by hand, or the next visit
    // would begin inside the old one. After the last visit nothing follows that needs this.
    if (visit > 0) continue;
    for (const char* button : {"Content/Close", "Corner/InRoom", "Choice/Leave", "Bar/Home"})
      game.Click(button);  // the room still exists
  }
}

TEST_F(RoomRoad, GuestsFightOnTheSidesOfTheRoom) {
  // Here 802 is the id of a player, Badger, and not the room with the same number that RoomDesk
  // opens. The party has to exist before the room is created.
  machine.Server.Player().Desk<PartyDesk>().TakeIn(802);  // joins the room with the player
  game.Click("Rooms/New");
  game.Click("Value/Create");
  ASSERT_TRUE(RosterShows());
  const auto roster = GameRun::Shown("Roster")->GetComponent<RosterPanel>();
  // Gives null for a player who has no row, and passes over rows without an entity. The two
  // helpers below use the result without a check, so they may only be asked about players who are
  // already listed.
  const auto rowOf = [&](EntityId player) -> Ref<EntityStatusSlotView> {
    for (const auto& list : {roster->FirstList, roster->SecondList}) {
      for (const auto& row : list->Rows()) {
        if (row->Entity && row->Entity->GetComponentOf<RoomMemberComponent>().UserId == player) return row;
      }
    }
    return nullptr;
  };
  // A side is identified by the list object that contains the row. Two players are on the same
  // side when both calls return the same list, whatever its number is.
  const auto sideOf = [&](EntityId player) { return rowOf(player)->GetComponentInParent<RowListView>(); };
  EXPECT_EQ(sideOf(802), sideOf(PracticePlayer::UserId));
  const auto partyOf = [&](EntityId player) { return rowOf(player)->Party->Picture->Color(); };
  EXPECT_EQ(partyOf(802), partyOf(PracticePlayer::UserId));
  EXPECT_NE(partyOf(802), Color::Clear);
  game.Click("Footer/Add");
  game.Click("InviteCard (copy)/Friend");
  ASSERT_TRUE(game.Until([&] { return rowOf(801) != nullptr; }, 300));
  EXPECT_NE(sideOf(801), sideOf(PracticePlayer::UserId));
  EXPECT_TRUE(game.Until([&] { return rowOf(801)->Caption->Content() == "Ready"; }, 300));
  // A guest who came by invitation is in the room but not in the party, so the party mark has no
  // colour. Badger's mark has the colour of the player's.
  EXPECT_EQ(partyOf(801), Color::Clear);
  game.Click("Invite/PageBack");
  game.Click("Actions/ChangeSide");
  game.Run(0.5f);
  const auto own = sideOf(PracticePlayer::UserId);
  // At this point the player has moved over to Anvil, and Badger is alone on the other side. New
  // limits with the same mode must leave all three where they are. The next change of side brings
  // the player back to Badger, and these pairs are expected in the battle.
  BattleRoomRequestEvent otherRules;
  otherRules.Settings = {.Mode = BattleModeKind::Teams, .MapEntityId = 600, .PrimaryLimit = 6, .SecondaryLimit = 5};
  CurrentUser::Required().ScheduleEvent(otherRules);
  game.Run(1);
  ASSERT_TRUE(rowOf(801) && rowOf(802));
  EXPECT_EQ(sideOf(PracticePlayer::UserId), own);
  EXPECT_EQ(sideOf(801), own);
  EXPECT_NE(sideOf(802), own);
  game.Click("Actions/ChangeSide");
  game.Run(0.5f);
  game.Click("Actions/Start");
  ASSERT_TRUE(game.Until([] { return !IEngine::Select<NodeWith<BattleStartedComponent>>().empty(); }));
  struct FighterNode : NodeWith<NameComponent> {
    Has<TeamComponent> Side;
  };
  // Collected by name, since the fighters are looked up as entities of the battle and not as
  // members of the room. A missing name makes at() throw, which fails the test.
  std::map<std::string, int> sides;
  for (const IEntity& fighter : IEngine::Select<FighterNode>())
    sides[fighter.GetComponentOf<NameComponent>().Name] = fighter.GetComponentOf<TeamComponent>().Team;
  EXPECT_EQ(sides.at("Badger"), sides.at("player"));
  EXPECT_NE(sides.at("Anvil"), sides.at("player"));
}

TEST_F(RoomRoad, GuestsMoveToTheOtherSideWhenTheirsIsFull) {
  for (EntityId player : {801, 802}) machine.Server.Player().Desk<PartyDesk>().TakeIn(player);
  const auto membersOf = [](int side) {
    int count = 0;
    for (const IEntity& member : IEngine::Select<NodeWith<RoomMemberComponent>>())
      count += member.GetComponentOf<TeamComponent>().Team == side;
    return count;
  };
  // Each side has half of the places. With 6 places a side holds 3, so the owner and both guests
  // fit on side 1 and side 2 stays empty. With 4 places it holds 2, and one guest has to move: 2
  // and 1.
  for (const int players : {6, 4}) {
    BattleRoomRequestEvent rules;
    rules.Settings = {.Mode = BattleModeKind::Teams, .MapEntityId = 600, .PrimaryLimit = players, .SecondaryLimit = 10};
    CurrentUser::Required().ScheduleEvent(rules);
    game.Run(1);
    EXPECT_EQ(membersOf(1), players / 2);
    EXPECT_EQ(membersOf(2), 3 - players / 2);
  }
}

TEST_F(RoomRoad, OwnerStaysInTheListAfterAllowingFewerPlayers) {
  for (EntityId player : {801, 802}) machine.Server.Player().Desk<PartyDesk>().TakeIn(player);
  for (const char* button : {"Rooms/New", "Value/Create"}) game.Click(button);
  ASSERT_TRUE(RosterShows());
  BattleRoomRequestEvent rules;
  // Two places are one for each side, while three players are present. The owner must keep a
  // place, Anvil, who was taken in first, gets the other one, and Badger is no longer listed.
  rules.Settings = {.Mode = BattleModeKind::Teams, .MapEntityId = 600, .PrimaryLimit = 2, .SecondaryLimit = 10};
  CurrentUser::Required().ScheduleEvent(rules);
  game.Run(1);
  // A set, because the rows are searched in the whole scene and their order does not matter. Rows
  // without an entity are free places and are not counted.
  std::set<EntityId> players;
  for (const auto& row : Object::FindObjectsOfType<EntityStatusSlotView>()) {
    if (row->Entity) players.insert(row->Entity->GetComponentOf<RoomMemberComponent>().UserId);
  }
  EXPECT_EQ(players, (std::set<EntityId>{PracticePlayer::UserId, 801}));
}

TEST_F(RoomRoad, OwnerRemovesAGuestAndHandsOverTheRoom) {
  for (EntityId player : {801, 802}) machine.Server.Player().Desk<PartyDesk>().TakeIn(player);
  game.Click("Rooms/New");
  game.Click("Value/Create");
  ASSERT_TRUE(RosterShows());
  const auto rowOf = [](EntityId player) -> Ref<EntityStatusSlotView> {
    for (const auto& row : Object::FindObjectsOfType<EntityStatusSlotView>()) {
      if (row->Entity && row->Entity->GetComponentOf<RoomMemberComponent>().UserId == player) return row;
    }
    return nullptr;
  };
  // Opens the menu of a player's row and chooses an entry, then runs on so that the server's
  // answer can arrive. The player must have a row, because the result of rowOf is used directly.
  const auto choose = [&](EntityId player, const char* entry) {
    Click(rowOf(player)->ActionButton);
    game.Click(std::string("PlayerMenu (copy)/") + entry);
    game.Run(0.5f);
  };
  // A click on the name itself opens a different menu from the one behind the action button. Its
  // copy entry puts the name on the clipboard.
  Click(rowOf(802)->Card->GetComponentInChildren<TextLabelAdapter>());
  game.Click("TargetMenu (copy)/Copy");
  EXPECT_EQ(*Clipboard::Text, "Badger");
  game.Run(0.5f);
  choose(801, "Remove");
  game.Click("Bar/Home");
  // Resting the pointer on the corner button lists the members without opening the room. Anvil
  // must be missing there, which shows that the removal reached more than the roster.
  MoveTo(GameRun::Shown("Corner/InRoom"));
  game.Run(0.5f);
  std::set<std::string> members;
  for (const auto& entry : Object::FindObjectOfType<HoverListPanel>()->GetComponentsInChildren<TextLabelAdapter>())
    members.insert(entry->Text());
  EXPECT_EQ(members, (std::set<std::string>{"Badger", "player"}));
  game.Click("Corner/InRoom");
  ASSERT_TRUE(GameRun::Shown("Actions/Start"));
  // Handing over the room takes away the start button, but the buttons for the sides remain: the
  // player is still a member. The assertion before it makes sure that the start button was there
  // to lose.
  choose(802, "Promote");
  EXPECT_FALSE(GameRun::Shown("Actions/Start"));
  EXPECT_TRUE(GameRun::Shown("Choice/FirstSide"));
}

TEST_F(RoomRoad, CodeOpensTheRoomOfAnotherPlayer) {
  // Must be called before a code is entered, because it registers the answer that admits the
  // player with 802.
  RoomDesk::Latest->SellCodes();
  game.Click("Rooms/New");
  game.Click("Code/Join");
  EXPECT_FALSE(GameRun::Shown("Code/Join")->GetComponent<Button>()->Interactable())
      << "the field for the code is already open";
  const auto field = GameRun::Shown("Entry/Field")->GetComponent<InputFieldAdapter>();
  machine.Server.Player().Client.Faults.StopReading = true;
  platform::Type("7\r");
  // One more than the ordinary wait, so that the check comes after the time has run out. Until
  // then the button would still be blocked by the unanswered request.
  game.Run(AnswerWait::Ordinary + 1);
  EXPECT_TRUE(GameRun::Shown("Entry/Enter")->GetComponent<Button>()->IsInteractable()) << "the server does not answer";
  machine.Server.Player().Client.Faults.StopReading = false;
  game.Run(0.5f);
  // An unknown number, a word and an empty field all end in the same refusal.
  for (const char* wrong : {"5", "five", ""}) {
    field->SetText("");
    // The message is emptied in each round. Otherwise the text of the round before would satisfy
    // the check even if no new answer came.
    GameRun::Shown("Entry/Message")->GetComponent<Text>()->SetContent("");
    platform::Type(wrong);
    game.Run(0.5f);
    EXPECT_EQ(field->Text(), wrong) << "the field already has the focus";
    game.Click("Entry/Enter");
    game.Run(0.5f);
    EXPECT_EQ(GameRun::TextOf("Entry/Message"), "There is no such room.") << wrong;
  }
  field->SetText("");
  platform::Type("802\r");
  ASSERT_TRUE(RosterShows());
  for (const char* button : {"Bar/Battle", "Rooms/New", "Code/Own"}) game.Click(button);
  game.Run(0.5f);
  EXPECT_EQ(*Clipboard::Text, "802");
}

TEST_F(RoomRoad, NewRoomDoesNotCoverAnotherScreen) {
  game.Click("Rooms/New");
  game.Run(0.5f);
  // Only 0.1 passes after the click that creates the room, so the player asks for the settings at
  // once. The wait below makes sure that the room does exist before the absence of the roster is
  // checked.
  for (const char* button : {"Value/Create", "Bar/Settings"}) platform::Click(GameRun::Shown(button)), game.Run(0.1f);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Corner/InRoom") != nullptr; }, 300));
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Roster"));
}

TEST_F(RoomRoad, RoomThatTheServerOpensIsShownAfterARefusal) {
  // Lets the server's side act on a choice of room 881 that was made with no click in the menu.
  // The roster must open by itself. Leaving at the end makes the helper usable a second time.
  const auto expectRoom = [&] {
    game.Click("Bar/Home");
    ServerClient& server = machine.Server.Player().Client;
    server.OnEvent(*Make<TimedEntryChoiceEvent>(), {server.Get(881).Share()});
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Roster") != nullptr; }, 60));
    game.Click("Choice/Leave");
  };
  for (const char* button : {"Rooms/New", "Code/Join"}) game.Click(button);
  platform::Type("5\r");
  game.Run(0.5f);
  EXPECT_EQ(GameRun::TextOf("Entry/Message"), "There is no such room.");
  expectRoom();
  // By accepting, the player joins a party that someone else leads. This produces the second kind
  // of refusal, after which a room from the server must again be shown.
  machine.Server.Player().Desk<PartyDesk>().Invite(PartyDesk::Leader, "Anvil");
  for (const char* button : {"Answers/Accept", "Bar/Battle", "Rooms/New", "Value/Create"}) game.Click(button);
  EXPECT_EQ(GameRun::TextOf("Room/Message"), "Only the leader of your party can open a room.");
  expectRoom();
}

TEST_F(RoomRoad, RequestsWithoutAnAnswerCanBeRepeated) {
  // The button must be blocked while the request is open and free again after the wait. The server
  // then reads on, and the held request can still be answered: the roster appears after
  // Value/Create without another click.
  const auto expectWait = [&](const char* path) {
    const auto isReady = [&] { return GameRun::Shown(path)->GetComponent<Button>()->IsInteractable(); };
    machine.Server.Player().Client.Faults.StopReading = true;
    game.Click(path);
    EXPECT_FALSE(isReady()) << path;
    game.Run(AnswerWait::Ordinary + 1);
    EXPECT_TRUE(isReady()) << path;
    machine.Server.Player().Client.Faults.StopReading = false;
  };
  game.Click("Rooms/New");
  expectWait("Value/Create");
  ASSERT_TRUE(RosterShows());
  game.Click("Footer/Add");
  expectWait("Invite/InviteAll");
  game.Run(3);
  for (const char* button : {"Invite/PageBack", "Choice/Leave", "Content/Card", "Details/Left side"})
    game.Click(button);
  expectWait("Choice/Watch");
}

TEST_F(RoomRoad, InvitedFriendIsNotInvitedAgainBeforeTheAnswer) {
  for (const char* button : {"Rooms/New", "Value/Create", "Footer/Add", "InviteCard (copy)/Friend"}) game.Click(button);
  // The page is closed and opened again within a short time, so a block that lived only in the
  // card would be lost. The count must stay at one invitation.
  for (const char* button : {"Invite/PageBack", "Footer/Add"}) platform::Click(GameRun::Shown(button)), game.Run(0.2f);
  platform::Click(GameRun::Shown("InviteCard (copy)/Friend"));
  game.Run(0.2f);
  EXPECT_EQ(RoomDesk::Latest->Invited.size(), 1u);
}

TEST_F(RoomRoad, RowsFollowThePartyOfThePlayer) {
  machine.Server.Player().Desk<PartyDesk>().TakeIn(802);  // joins the room with the player
  for (const char* button : {"Rooms/New", "Value/Create"}) game.Click(button);
  ASSERT_TRUE(RosterShows());
  // Counts the highlighted rows by the beginning of their object names, so it depends on how the
  // row's prefab is called.
  const auto partyRows = [] {
    int count = 0;
    for (const auto& row : GameRun::Shown("Roster")->GetComponentsInChildren<EntityStatusSlotView>())
      count += row->Name().starts_with("PartyMemberRow");
    return count;
  };
  EXPECT_EQ(partyRows(), 2);
  ServerClient& server = machine.Server.Player().Client;
  // With the party gone from both entities, Badger's row loses its highlight while the player's
  // own row keeps it: the count goes from 2 to 1.
  for (EntityId leaving : {PracticePlayer::UserId, EntityId{853}})
    server.Remove<RoomPartyComponent>(server.Get(leaving));
  game.Run(0.3f);
  EXPECT_EQ(partyRows(), 1) << "only the row of the player is highlighted";
}

TEST_F(RoomRoad, OwnerInvitesFriendsIntoTheRoom) {
  game.Click("Rooms/New");
  game.Click("Value/Create");
  ASSERT_TRUE(RosterShows());
  // A reference, so invitations that arrive later are seen without asking the desk again.
  const std::vector<std::string>& invited = RoomDesk::Latest->Invited;
  // The same friend is invited twice, once for each way of closing the page: the escape key and
  // the back button. Both must lead back to the roster, and the second invitation must be sent as
  // well.
  for (int visit = 0; visit < 2; ++visit) {
    EXPECT_FALSE(GameRun::Shown("Invite/PageBack"));
    game.Click("Footer/Add");
    game.Click("InviteCard (copy)/Friend");
    ASSERT_EQ(std::ssize(invited), visit + 1);
    EXPECT_EQ(invited.back(), GameRun::TextOf("InviteCard (copy)/Friend"));
    visit == 0 ? platform::Tap(KeyCode::Escape) : game.Click("Invite/PageBack");
    game.Run(0.5f);
    EXPECT_TRUE(GameRun::Shown("Roster"));
  }
  game.Click("Footer/Add");
  game.Click("Invite/InviteAll");
  EXPECT_TRUE(game.Until([&] { return invited.back() == "Drifter"; }, 300)) << "friends who are away can be invited";
  game.Run(2.5f);
  std::set<EntityId> members;
  for (auto& member : IEngine::Select<NodeWith<RoomMemberComponent>>())
    members.insert(member.GetComponentOf<RoomMemberComponent>().UserId);
  EXPECT_EQ(members, (std::set<EntityId>{PracticePlayer::UserId, 801})) << "Drifter does not come";
  EXPECT_EQ(GameRun::TextOf("MessageLine/Line"), "Drifter is not coming");
  EXPECT_EQ(GameRun::Shown("Friends/Cards")->GetTransform()->ChildCount(), 1) << "Anvil is in the room";
  game.Click("Invite/FindFriend");
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("PlayerPicker/Search") != nullptr; }, 300));
  // The search for players was opened from the room's invitation page. When the room ends
  // underneath it, the search must close too.
  RoomDesk::Latest->EndTheRoom();
  EXPECT_TRUE(game.Until([] { return !GameRun::Shown("PlayerPicker/Search"); }, 300));
}

}  // namespace
}  // namespace game
