/*
 * Plays the search for a battle from the home screen against the practice server: starting it,
 * cancelling it, switching modes and reading what the screen says about it. The fixture waits
 * until the connection, the user and the home screen are there; the tests then click and compare
 * texts, the screen state and the components that mark lobby, pick and search. Several tests set
 * Faults on the server to hold back its answers or to conceal a change.
 */
#include <gtest/gtest.h>

#include "app/game_run.h"
#include "battle/hud/confirm_dialog.h"
#include "framework/make.h"
#include "menus/play/message_flow.h"
#include "model/battle/battle_search.h"
#include "model/battle/player.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "net/sharing/commands.h"
#include "net/sharing/server_traffic.h"
#include "practice/practice_player.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {
namespace {

using test::GameRun;

class SearchRoad : public testing::Test {
 protected:
  SearchRoad() {
    EXPECT_TRUE(game.Until(
        [] { return GameRun::IsConnected() && Has<CurrentUserComponent>() && GameRun::Shown("Home/Play"); }));
  }

  // True as soon as any entity known to the engine has the component, not just the user's own
  // entity.
  template <class T>
  static bool Has() {
    return !IEngine::Select<NodeWith<T>>().empty();
  }
  static ScreenState State() { return ScreenStateManager::Instance()->State(); }
  ServerClient& Server() { return machine.Server.Player().Client; }

  static constexpr EntityId FirstMode = 610, Invitation = 650;
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(SearchRoad, PlayButtonFindsAndStartsABattle) {
  game.Run(10);
  ASSERT_TRUE(Has<LobbyComponent>()) << "the search does not start by itself";
  EXPECT_EQ(GameRun::TextOf("Level/Points"), "10,000 / 16,000");
  game.Click("Home/Play");
  game.Run(0.3f);
  EXPECT_EQ(GameRun::TextOf("Message/Text"), "3 against 3");
  // Two sides of three make six places, and the user is the first to take one.
  EXPECT_EQ(GameRun::TextOf("Lines/Search/Players"), "Players 1/6");
  EXPECT_TRUE(GameRun::Shown("Bar/Search"));

  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Countdown") != nullptr; }));
  EXPECT_EQ(GameRun::TextOf("Countdown/Caption"), "Next battle");
  EXPECT_FALSE(GameRun::Shown("Buttons/Cancel"));
  game.Run(4);
  EXPECT_TRUE(Has<LobbyComponent>());
  EXPECT_TRUE(game.Until([] { return !Has<LobbyComponent>(); }, 120));
}

TEST_F(SearchRoad, SearchFromAModeCardCanBeCancelled) {
  // The second round shows that a cancelled search leaves nothing behind that would block the next
  // pick.
  for (int round = 0; round < 2; ++round) {
    game.Click("Bar/Battle");
    game.Click("Modes/6 against 6/Pick");
    game.Run(0.3f);
    EXPECT_EQ(GameRun::TextOf("Lines/Search/Mode"), "6 against 6");
    EXPECT_TRUE(Has<PickedComponent>());
    game.Click("Buttons/Cancel");
    game.Run(0.3f);
    EXPECT_FALSE(Has<SearchComponent>());
    EXPECT_FALSE(Has<PickedComponent>());
    EXPECT_EQ(State(), ScreenState::Home);
    EXPECT_TRUE(GameRun::Shown("Lines/Idle"));
  }
  game.Run(10);
  EXPECT_TRUE(Has<LobbyComponent>());
}

TEST_F(SearchRoad, ModeCanBePickedAgainIfTheServerKeepsItsMark) {
  // Answers true for PickedComponent alone. Comparing addresses works because ClassOf refers to
  // the same object for a type each time.
  Server().Faults.Conceals = [](auto&, const ClassInfo& type) { return &type == &ClassOf<PickedComponent>(); };
  // Covers a change of mode, the return to an earlier one and, at the end, the same mode twice in
  // a row.
  for (const char* mode : {"Flags", "6 against 6", "Flags", "Flags"}) {
    game.Click("Bar/Battle");
    game.Click(std::string("Modes/") + mode + "/Pick");
    EXPECT_TRUE(game.Until([] { return Has<SearchComponent>(); }, 60)) << mode;
    game.Click("Buttons/Cancel");
    EXPECT_TRUE(game.Until([] { return !Has<SearchComponent>(); }, 60));
  }
  // An old pick must not count any more, so the panel has to lead to the choice of modes. This is
  // checked after a cancelled search and again after a battle that was left.
  const auto expectNoPick = [&] {
    game.Click("PlayPanel");
    EXPECT_EQ(State(), ScreenState::BattleModes);
  };
  expectNoPick();
  game.Click("Modes/Flags/Pick");
  ASSERT_TRUE(game.Until([] { return Has<LocalPlayerComponent>(); }));
  DialogConfirmedEvent leave;
  IEngine::NodesOfType<NodeWith<LocalPlayerComponent>>()[0].Entity->ScheduleEvent(leave);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
  expectNoPick();
}

TEST_F(SearchRoad, SearchScreenNamesTheRunningSearch) {
  game.Click("Home/Play");
  ASSERT_TRUE(game.Until([] { return Has<SearchComponent>(); }, 60));
  game.Click("Bar/Battle");
  game.Click("Modes/Flags/Pick");
  game.Run(0.3f);
  game.Click("Bar/Search");
  EXPECT_EQ(GameRun::TextOf("Message/Text"), "Flags");

  game.Click("Bar/Home");
  Server().Share(Invitation, {Make<NameTextComponent>([](auto& name) { name.Text = "Anvil"; }),
                              Make<MessageNoteComponent>([](auto& note) { note.Text = "Come along"; })});
  game.Click("InvitationActions (copy)/Read");
  EXPECT_EQ(GameRun::TextOf("Message/Text"), "Come along");
  game.Click("Bar/Search");
  EXPECT_EQ(GameRun::TextOf("Message/Text"), "Flags");
  game.Click("Bar/Home");
  bool isPicked = false;
  // Watches only the commands sent during the click on the play button. The |= keeps a hit when
  // other commands follow, and the listener refers to a local variable, so it has to be removed
  // before the test ends.
  const int listener = ServerTraffic::Sent().AddListener([&](const INetCommand& command) {
    const auto* sent = dynamic_cast<const SendEventCommand*>(&command);
    isPicked |= sent && dynamic_cast<const EntryActivatedEvent*>(sent->Event.get());
  });
  game.Click("Home/Play");
  ServerTraffic::Sent().RemoveListener(listener);
  EXPECT_EQ(State(), ScreenState::Message);
  EXPECT_EQ(GameRun::TextOf("Message/Text"), "Flags");
  EXPECT_FALSE(isPicked) << "the server would search for another mode";
}

TEST_F(SearchRoad, PlayButtonOpensTheSearchOfAModeWithoutLevelRanges) {
  // Takes the ranges from the modes 610 to 615, so the play button has to manage without them.
  for (int i = 0; i < 6; ++i) Server().Remove<LevelRangesComponent>(Server().Get(FirstMode + i));
  game.Run(0.1f);
  game.Click("Home/Play");
  EXPECT_EQ(State(), ScreenState::Message);
  EXPECT_EQ(GameRun::TextOf("Message/Text"), "3 against 3");
}

TEST_F(SearchRoad, CancelledSearchStaysCancelledHoweverLateItBegins) {
  // The server reads neither the search nor its cancellation until both are waiting. The 12 also
  // outlast the time after which an unanswered pick is given up, as the next test shows.
  Server().Faults.StopReading = true;
  game.Click("Home/Play");
  game.Click("Buttons/Cancel");
  game.Run(12);
  Server().Faults.StopReading = false;
  game.Run(10);
  EXPECT_TRUE(Has<LobbyComponent>() && !Has<SearchComponent>());
}

TEST_F(SearchRoad, UnansweredPickLeavesTheSearchScreen) {
  Server().Faults.StopReading = true;
  game.Click("Bar/Battle");
  game.Click("Modes/Flags/Pick");
  // The search screen still stands after 9 and has given way after 11, so the limit for an answer
  // lies between them.
  game.Run(9);
  EXPECT_EQ(State(), ScreenState::Message);
  game.Run(2);
  EXPECT_EQ(State(), ScreenState::BattleModes);
  Server().Faults.StopReading = false;
}

TEST_F(SearchRoad, MenuBarOpensTheOtherScreens) {
  // The order matters, since each click starts on the screen before it: Rooms/New is found on the
  // page that PlayPanel opens.
  const std::pair<const char*, ScreenState> roads[] = {{"Bar/Garage", ScreenState::VehicleOverview},
                                                       {"Bar/Store", ScreenState::Store},
                                                       {"Bar/Players", ScreenState::OtherPlayers},
                                                       {"Bar/Settings", ScreenState::Settings},
                                                       {"Bar/Home", ScreenState::Home},
                                                       {"PlayPanel", ScreenState::BattleModes},
                                                       {"Rooms/New", ScreenState::RoomForm}};
  for (auto [button, state] : roads) {
    game.Click(button);
    const bool isToggle = state == ScreenState::Settings || state == ScreenState::OtherPlayers;
    // A second click on a bar button must keep its screen open. Settings and players are left out,
    // because their buttons close the screen again.
    if (std::string_view(button).starts_with("Bar/") && !isToggle) game.Click(button);
    EXPECT_EQ(State(), state) << button;
  }
}

}  // namespace
}  // namespace game
