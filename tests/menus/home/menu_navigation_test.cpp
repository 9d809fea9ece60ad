/*
 * Checks that the event for a ready lobby brings the menu to its home screen and leaves no way
 * back.
 */
#include "menus/home/menu_navigation.h"

#include <gtest/gtest.h>

#include "menus/navigation/navigation_world.h"
#include "model/user/user_components.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {
namespace {

struct MenuNavigation : testing::Test, NavigationWorld {
  MenuNavigation() : NavigationWorld({"DeferredRelaySystem", "MenuNavigationSystem"}) {}
};

TEST_F(MenuNavigation, SignInOpensHomeScreenAndClearsHistory) {
  Menu->GoHome();
  // Moves off the home screen first; otherwise the state check would pass without the event.
  Menu->GoToState(ScreenState::Store, true);
  Send(LobbyReadyEvent(), User);
  EXPECT_EQ(Menu->State(), ScreenState::Home);
  EXPECT_FALSE(Menu->HasHistory());
}

}  // namespace
}  // namespace game
