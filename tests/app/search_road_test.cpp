#include <gtest/gtest.h>

#include "app/game_run.h"
#include "menus/play/battle_search.h"
#include "model/user/current_user.h"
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

  template <class T>
  static bool Has() {
    return !IEngine::Select<NodeWith<T>>().empty();
  }
  static ScreenState State() { return ScreenStateManager::Instance()->State(); }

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

TEST_F(SearchRoad, MenuBarOpensTheOtherScreens) {
  const std::pair<const char*, ScreenState> roads[] = {{"Bar/Garage", ScreenState::VehicleOverview},
                                                       {"Bar/Store", ScreenState::Store},
                                                       {"Bar/Players", ScreenState::OtherPlayers},
                                                       {"Bar/Settings", ScreenState::Settings},
                                                       {"Bar/Home", ScreenState::Home},
                                                       {"PlayPanel", ScreenState::BattleModes},
                                                       {"Rooms/New", ScreenState::RoomForm}};
  for (auto [button, state] : roads) {
    game.Click(button);
    if (std::string_view(button).starts_with("Bar/") && state != ScreenState::Settings) game.Click(button);
    EXPECT_EQ(State(), state) << button;
  }
}

}  // namespace
}  // namespace game
