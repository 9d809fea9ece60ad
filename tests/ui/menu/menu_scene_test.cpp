/*
 * Runs the game on a practice machine until the menu bar appears, then shows a message over a
 * screen and leaves it with the back button.
 */
#include "ui/menu/menu_scene.h"

#include <gtest/gtest.h>

#include "app/game_run.h"
#include "ui/menu/screen_state.h"

using namespace game;
using test::GameRun;

TEST(MenuScene, ShowsOnlyTheScreenOfItsState) {
  test::PracticeMachine machine;
  GameRun game(machine);
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Bar") != nullptr; }));
  game.Run(0.1f);
  Ref<ScreenStateManager> menu = ScreenStateManager::Instance();
  EXPECT_FALSE(GameRun::Shown("Screens/Message"));

  menu->GoHome();
  // This screen is opened with history, so closing the message must lead back here and not home.
  menu->GoToState(ScreenState::RoomList, true);
  menu->ShowMessageState("Maintenance");
  game.Run(0.1f);
  EXPECT_EQ(GameRun::TextOf("Message/Text"), "Maintenance");
  Click(GameRun::Shown("Bar/Back"));
  game.Run(0.1f);
  EXPECT_EQ(menu->State(), ScreenState::RoomList);
  EXPECT_FALSE(GameRun::Shown("Screens/Message"));
}
