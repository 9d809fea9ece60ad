/*
 * Plays through parties, invitations and friends in a whole game that is connected to a practice
 * server in the same process. The tests act on two sides: they click buttons by their path on the
 * screen, and they make other people act through PartyDesk or by changing entities through
 * ServerClient. A change on either side reaches the other only while the game runs, so nearly
 * every action is followed by Shows, Until or Run before its result is checked. Many names and
 * texts that are expected, such as "Anvil" or the sizes of the teams, come from the data of the
 * practice server.
 */
#include <gtest/gtest.h>

#include "account/chat/chat_log.h"
#include "account/chat/chat_message.h"
#include "app/battle_run.h"
#include "menus/play/play_panel.h"
#include "menus/players/friend_popup.h"
#include "menus/players/friend_relations.h"
#include "menus/players/target_popup.h"
#include "menus/rooms/member_limit.h"
#include "model/battle/battle_presence.h"
#include "model/battle/battle_search.h"
#include "model/battle/player.h"
#include "model/battle/team.h"
#include "model/rooms/room_components.h"
#include "model/user/current_user.h"
#include "platform/machine/testing.h"
#include "platform/ui/button.h"
#include "practice/practice_party.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {
namespace {

using test::GameRun;

// GoogleTest builds a new fixture for every test, so parties, friends and messages of one test
// don't reach the next.
class PartyRoad : public testing::Test {
 protected:
  // Waits for the play button and for the points of the user, then lets two more seconds pass so
  // that the home screen is settled. An EXPECT in a constructor does not stop the test, so a
  // failed start also shows up as failures of later lines.
  PartyRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") && GameRun::Shown("Level/Points"); }));
    game.Run(2);
  }
  // Runs the game until the object is visible, or until it is gone if shown is false. A plain look
  // at GameRun::Shown would be too early for anything that needs an answer from the server. The
  // result is false if the limit of 300 passes first, so callers must check it.
  bool Shows(std::string_view path, bool shown = true) {
    return game.Until([&] { return static_cast<bool>(GameRun::Shown(path)) == shown; }, 300);
  }
  // Only sends the request. Whether a room opens depends on the party: a mere member gets a
  // message, while a player without a party sees the roster.
  void AskForARoom() {
    for (const char* button : {"Bar/Battle", "Rooms/New", "Value/Create"}) game.Click(button);
    game.Run(0.5f);
  }

  // The game is constructed from the machine, so the machine must be declared first. It is then
  // also destroyed last.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(PartyRoad, InvitedPlayerFollowsTheLeaderOfTheParty) {
  PartyDesk& server = machine.Server.Player().Desk<PartyDesk>();
  server.Invite(912, "Badger");
  ASSERT_TRUE(Shows("Answers/Decline"));
  game.Click("Answers/Decline");
  EXPECT_TRUE(Shows("Answers/Decline", false));
  // The second invitation comes from PartyDesk::Leader, after the one from 912 has been declined.
  // This shows that a refusal does not block later invitations.
  server.Invite(PartyDesk::Leader, "Anvil");
  game.Click("Answers/Accept");
  ASSERT_TRUE(Shows("PartyActions (copy)/Leave"));
  EXPECT_TRUE(Shows("Answers/Accept", false));

  ServerClient& client = machine.Server.Player().Client;
  ServerEntity& leader = client.Get(PartyDesk::Leader);
  EXPECT_TRUE(Shows("PlayPanel/Buttons/Party"));
  // The marker is put on the leader's entity on the server, not on the user. The party button must
  // still react, and it must return as soon as the marker is removed.
  client.Add(leader, std::make_shared<PanelBlockMarker>());
  EXPECT_TRUE(Shows("PlayPanel/Buttons/Party", false));
  client.Remove<PanelBlockMarker>(leader);
  EXPECT_TRUE(Shows("PlayPanel/Buttons/Party"));
  AskForARoom();
  EXPECT_EQ(GameRun::TextOf("Room/Message"), "Only the leader of your party can open a room.");

  game.Click("Bar/Home");
  game.Click("PartyActions (copy)/Leave");
  EXPECT_TRUE(Shows("PartyActions (copy)", false));
  EXPECT_TRUE(Shows("PlayPanel/Buttons/Party", false));
  // The same clicks as before now open a room, because the user has left the party. The room also
  // prepares the next step, in which the user has to leave it again.
  AskForARoom();
  EXPECT_TRUE(GameRun::Shown("Roster"));

  server.Invite(PartyDesk::Leader, "Anvil");
  // Accepting an invitation while in a room, then following the leader, must end the membership in
  // the room. The check for RoomMemberComponent below depends on this order.
  for (const char* button : {"Answers/Accept", "Bar/Home", "PartyActions (copy)/Follow"}) game.Click(button);
  ASSERT_TRUE(game.Until([] { return IEngine::Select<test::DrivingNode>().size() == 1; }))
      << "the player enters the leader's battle";
  EXPECT_TRUE(IEngine::Select<NodeWith<RoomMemberComponent>>().empty()) << "the player has left the room";
}

TEST_F(PartyRoad, ScreenSaysThatTheBattleBegins) {
  game.Click("Home/Play");
  // The state EnteringBattle lasts only for a while, so the condition is polled instead of being
  // checked after a fixed time.
  EXPECT_TRUE(game.Until(
      [] {
        const auto menu = ScreenStateManager::Instance();
        return menu && menu->State() == ScreenState::EnteringBattle;
      },
      900));
  game.Run(0.2f);
  game.Look("entering", 0);
}

TEST_F(PartyRoad, CancelledPickDoesNotCancelTheSearchOfTheLeader) {
  ServerClient& server = machine.Server.Player().Client;
  // With an empty handler, the events caused by the two clicks get no answer. The handler is kept,
  // because the invitation and its acceptance below need a server that responds.
  const auto answer = std::exchange(server.OnEvent, {});  // the server refuses the pick
  for (const char* button : {"Home/Play", "Buttons/Cancel"}) game.Click(button);
  server.OnEvent = answer;
  machine.Server.Player().Desk<PartyDesk>().Invite(PartyDesk::Leader, "Anvil");
  game.Click("Answers/Accept");
  ASSERT_TRUE(Shows("PartyActions (copy)/Leave"));
  // This handler only checks and passes nothing on. It is set before the search is shared, so a
  // cancel event that the client sends in reaction to the search is caught.
  server.OnEvent = [&](EcsEvent& event, auto&) { EXPECT_FALSE(dynamic_cast<CancelSearchEvent*>(&event)); };
  // Sharing an entity with a SearchComponent looks to the client like a search that the leader has
  // begun.
  server.Share(990, {std::make_shared<SearchComponent>()});
  EXPECT_TRUE(Shows("Bar/Search"));
  game.Run(0.5f);
  server.OnEvent = answer;
}

TEST_F(PartyRoad, InvitedFriendJoinsThePartyAndItsBattle) {
  // Goes from the home screen to the menu of the first friend, picks one entry and returns home,
  // so that it can be called again for another entry.
  const auto choose = [&](const char* entry) {
    for (const char* button : {"Bar/Players", "People/Friends", "Actions/More"}) game.Click(button);
    EXPECT_FALSE(EntityLookup::GetEntityById(803).HasComponentOf<EntryInBattleMarker>())
        << "the friend's battle cannot be watched";
    game.Click(std::string("EntryPopup (copy)/") + entry);
    const auto isChatting = [] { return Object::FindObjectOfType<ChatLog>()->IsOpen(); };
    // One line checks both cases: "Message" must open the chat within the limit, while for
    // "Invite" Until must run into the limit and return false.
    EXPECT_EQ(game.Until(isChatting, 30), std::string_view(entry) == "Message");  // after the answer of the server
    platform::Tap(KeyCode::Escape);
    game.Run(0.5f);
    game.Click("Bar/Home");
  };
  choose("Message");
  game.Run(0.5f);
  EXPECT_NE(GameRun::TextOf("Last/Preview").find("Hello!"), std::string::npos);
  // The lookup is scheduled directly on the user, without clicks. Drifter is not the friend chosen
  // above, so the new preview shows that the channel has changed.
  DirectChannelLookup offline;
  offline.Name = "Drifter";
  CurrentUser::Required().ScheduleEvent(offline);
  game.Run(0.5f);
  EXPECT_NE(GameRun::TextOf("Last/Preview").find("I am away"), std::string::npos);
  choose("Invite");
  // The friend answers after a delay, and the size of 2 counts the user and the friend.
  game.Run(2.5f);
  EXPECT_EQ(CurrentUser::Required().GetComponentOf<PartySizeComponent>().Current, 2);
  for (const char* button : {"Bar/Players", "People/Friends"}) game.Click(button);
  EXPECT_TRUE(GameRun::Shown("Invite/InParty"));
  game.Look("friend-in-party");
  platform::Tap(KeyCode::Escape);
  game.Run(0.5f);
  game.Click("Bar/Home");
  game.Click("PartyActions (copy)/Ready");
  EXPECT_TRUE(Shows("Bar/Home", false));
  ASSERT_TRUE(game.Until([] { return IEngine::Select<test::DrivingNode>().size() == 1; }));
  // Selects the entities that have both a name and a team, so the loop below can read both
  // components without asking for them first.
  struct FighterNode : NodeWith<NameComponent> {
    Has<TeamComponent> Side;
  };
  std::map<std::string, int> sides;
  for (const IEntity& fighter : IEngine::Select<FighterNode>())
    sides[fighter.GetComponentOf<NameComponent>().Name] = fighter.GetComponentOf<TeamComponent>().Team;
  // The map is keyed by name, and at() throws if one of the two is not in the battle. A missing
  // fighter therefore fails the test instead of comparing as team 0.
  EXPECT_EQ(sides.at("Anvil"), sides.at("player"));
}

TEST_F(PartyRoad, FriendCanBeInvitedAgainAfterABattle) {
  // Leaves the friends window open, since the click on "Actions/Invite" after the first call needs
  // it. The button must be visible, or the pointer is null.
  const auto canInvite = [&] {
    for (const char* button : {"Bar/Players", "People/Friends"}) game.Click(button);
    return GameRun::Shown("Actions/Invite")->GetComponent<Button>()->IsInteractable();
  };
  EXPECT_TRUE(canInvite());
  game.Click("Actions/Invite");
  PracticePlayer& player = machine.Server.Player();
  // A short battle starts while the invitation is still open. Afterwards the button must be usable
  // again, although the invitation was interrupted.
  player.EnterBattle({.VehicleCount = 2, .Length = 1});  // before the friend answers
  // The battle ends on the server first, and the button of the result appears in the client later,
  // so both are awaited in this order.
  ASSERT_TRUE(game.Until([&] { return !player.IsInBattle(); }));
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Buttons/Leave") != nullptr; }));
  for (const char* button : {"Buttons/Leave", "Content/Close"}) game.Click(button);
  EXPECT_TRUE(canInvite());
}

TEST_F(PartyRoad, FullPartyExplainsWhyInvitingIsImpossible) {
  PartyDesk& server = machine.Server.Player().Desk<PartyDesk>();
  // Before each new member the party must still have a place. The user and three others make four,
  // so "Place/Full" may appear only after the third round.
  for (EntityId player : {801, 802, 803}) {
    EXPECT_FALSE(GameRun::Shown("Place/Full"));
    server.TakeIn(player);
    game.Run(0.5f);
  }
  EXPECT_TRUE(GameRun::Shown("Place/Full") && !GameRun::Shown("Place/Invite"));
  EXPECT_EQ(GameRun::TextOf("Hint/Bubble"), "A party has room for four.");
  game.Look("full-party");
  game.Click("PartyActions (copy)/Leave");
  game.Run(0.5f);
  // Leaving must also reset the view of the places: a new party of two offers an invitation again.
  server.TakeIn(801);
  EXPECT_TRUE(Shows("Place/Invite"));
}

TEST_F(PartyRoad, ClickOnAMemberOpensTheActions) {
  machine.Server.Player().Desk<PartyDesk>().TakeIn(802);
  game.Run(0.5f);
  for (const auto& member : Object::FindObjectsOfType<TargetMemberView>()) {
    // The row is found by the name it shows. 802 is Badger in the data of the practice server, the
    // same id that is expected in AwaitingIds below.
    if (member->GetComponentInChildren<Text>()->Content() == "Badger") Click(member->GetGameObject());
  }
  ASSERT_TRUE(Shows("TargetMenu (copy)/Befriend"));
  Click(GameRun::Shown("TargetMenu (copy)/Befriend"));
  EXPECT_TRUE(game.Until(
      [] { return CurrentUser::Required().GetComponentOf<EntryListsComponent>().AwaitingIds.Contains(802); }));
}

TEST_F(PartyRoad, UnansweredInvitationStaysOnTheHomeScreen) {
  machine.Server.Player().Desk<PartyDesk>().Invite(PartyDesk::Leader, "Anvil");
  ASSERT_TRUE(Shows("Answers/Decline"));
  // After 20 seconds without an answer the popup is gone, but the invitation is still valid and
  // must remain as a card that can be confirmed.
  game.Run(20);
  EXPECT_FALSE(GameRun::Shown("Answers/Decline"));
  ASSERT_TRUE(GameRun::Shown("InvitationActions (copy)/Confirm"));
  game.Look("invitation-card");
  game.Click("InvitationActions (copy)/Confirm");
  EXPECT_TRUE(Shows("PartyActions (copy)/Leave"));
  EXPECT_FALSE(GameRun::Shown("InvitationActions (copy)"));

  // The user does nothing here. The call to battle comes from the leader after some time in the
  // party.
  game.Run(20);
  ASSERT_TRUE(Shows("Invitation/Accept")) << "the leader wants to fight";
  game.Look("call-to-battle");
  game.Click("Invitation/Accept");
  EXPECT_TRUE(game.Until([] { return IEngine::Select<test::DrivingNode>().size() == 1; }));
}

TEST_F(PartyRoad, SignAtTheButtonForPlayersTellsAboutAnInvitation) {
  EXPECT_FALSE(GameRun::Shown("Players/Invited"));
  machine.Server.Player().Desk<PartyDesk>().Invite(PartyDesk::Leader, "Anvil");
  ASSERT_TRUE(Shows("Players/Invited"));
  game.Look("invited");
  game.Click("Bar/Players");
  // Opening the page for players is enough to remove the sign, the invitation need not be
  // answered.
  EXPECT_TRUE(Shows("Players/Invited", false));
  EXPECT_TRUE(Shows("Ranking"));
  game.Run(0.5f);
  game.Click("Bar/Players");
  EXPECT_TRUE(Shows("Home/Play")) << "the second click leads home";
}

TEST_F(PartyRoad, LeaderAgreesToTheModeThatAMemberProposes) {
  machine.Server.Player().Desk<PartyDesk>().TakeIn(801);
  game.Click("PartyActions (copy)/Choose");
  // The member answers the choice with a proposal of its own, which arrives both as a button and
  // as a chat message. Confirming it starts the search with the proposed mode.
  ASSERT_TRUE(Shows("PartyActions (copy)/Confirm"));
  EXPECT_NE(GameRun::TextOf("Last/Preview").find("Let's play: 6 against 6"), std::string::npos);
  game.Look("proposal");
  game.Click("PartyActions (copy)/Confirm");
  ASSERT_TRUE(Shows("PlayPanel/Lines/Search"));
  EXPECT_EQ(GameRun::TextOf("Lines/Search/Mode"), "6 against 6");
  EXPECT_FALSE(GameRun::Shown("PartyActions (copy)/Confirm"));
}

TEST_F(PartyRoad, PartyCardForgetsAnsweredRequestsAndEndedParties) {
  PartyDesk& party = machine.Server.Player().Desk<PartyDesk>();
  ServerClient& server = machine.Server.Player().Client;
  party.TakeIn(801);
  ServerEntity& asked = server.Get(801);
  // The marker is added to the entity of 801, who is already in the party of the user. Two of four
  // places are taken, so the free place must stay beside the one that was asked for.
  server.Add(asked, std::make_shared<LimitRequestMarker>());
  game.Run(0.5f);
  EXPECT_TRUE(GameRun::Shown("Place/Invite") && GameRun::Shown("Place/Asked"));
  game.Look("player-asked");
  // Removing the marker must take away only the place "Asked". The opposite mistake, a card
  // without any free place, is checked two lines further down.
  server.Remove<LimitRequestMarker>(asked);
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Place/Asked"));
  EXPECT_TRUE(GameRun::Shown("Place/Invite")) << "the party still has free places";

  game.Click("PartyActions (copy)/Choose");
  EXPECT_TRUE(Shows("PartyActions (copy)/Again"));
  game.Click("PartyActions (copy)/Leave");
  ASSERT_TRUE(Shows("PartyActions (copy)", false));
  // The same player joins a new party. The button "Again" belongs to the choice made in the old
  // party and must not come back with the card.
  party.TakeIn(801);
  ASSERT_TRUE(Shows("PartyActions (copy)"));
  EXPECT_FALSE(GameRun::Shown("PartyActions (copy)/Again"));
}

TEST_F(PartyRoad, InvitationDoesNotCoverTheButtonsOfTheResult) {
  game.Click("Home/Play");
  ASSERT_TRUE(game.Until([] { return IEngine::Select<test::DrivingNode>().size() == 1; }));
  // The invitation arrives during the battle and is left open on purpose, so that it is still
  // visible when the result appears.
  machine.Server.Player().Desk<PartyDesk>().Invite(912, "Badger");
  game.Run(0.5f);
  machine.Now += PracticeRules().Length;  // the time of the battle is up
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Buttons/Leave") != nullptr; }));
  EXPECT_TRUE(GameRun::Shown("Answers/Decline"));
  platform::Resize(1920, 1080);  // the size in which the buttons are closest together
  game.Run(0.5f);
  // Clicks the place of the button while the invitation is on the screen. If the invitation lay
  // over it and took the click, the home screen would not appear.
  Click(GameRun::Shown("Buttons/Leave"));
  EXPECT_TRUE(Shows("Home/Play"));
}

TEST_F(PartyRoad, InvitationCanBeAnsweredOverAnOpenWindow) {
  // The quit dialog is open before the invitation arrives. Declining must reach the invitation and
  // leave the dialog as it was.
  game.Click("Bar/Quit");
  machine.Server.Player().Desk<PartyDesk>().Invite(912, "Badger");
  ASSERT_TRUE(Shows("Answers/Decline"));
  game.Click("Answers/Decline");
  EXPECT_TRUE(Shows("Answers/Decline", false));
  EXPECT_TRUE(GameRun::Shown("QuitDialog"));
}

TEST_F(PartyRoad, InvitationDoesNotCoverTheReadyButton) {
  machine.Server.Player().Desk<PartyDesk>().Invite(912, "Badger");
  game.Click("Home/Play");
  ASSERT_TRUE(Shows("Buttons/Ready"));
  platform::Resize(1280, 720);  // the size in which the buttons are closest together
  // Gives the layout time to follow the new size before the position of the button is used for the
  // click.
  game.Run(0.3f);
  EXPECT_TRUE(GameRun::Shown("Answers/Decline"));
  Click(GameRun::Shown("Buttons/Ready"));
  EXPECT_TRUE(game.Until([] { return !GameRun::Shown("Bar/Home"); }, 60)) << "the battle begins at once";
}

}  // namespace
}  // namespace game
