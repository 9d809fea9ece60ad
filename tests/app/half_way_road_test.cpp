/*
 * Drives the game through its menus on a practice machine and checks that a screen left halfway
 * through an action leaves nothing behind, such as an open window, a tooltip, a drag or a taken
 * back key. The fixture builds the machine and the game anew for each test and waits for the home
 * screen. The tests then click nodes by path, let game time run so that the screens can change,
 * and check which nodes are still shown. Pointer and key functions act in single steps, so a test
 * can leave a screen in the middle of a gesture.
 */
#include <gmock/gmock.h>

#include "account/login/sign_in.h"
#include "app/game_run.h"
#include "app/scenes/error_reporter.h"
#include "model/user/current_user.h"
#include "platform/machine/input.h"
#include "platform/machine/testing.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/toggle.h"
#include "practice/practice_player.h"
#include "ui/input/drag_and_drop.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/tooltips/tooltip.h"

using namespace game;
using namespace test;

namespace {

/// Tests that a screen ends unfinished actions when it closes. The screen must be in its normal state when it opens
/// again.
class HalfWayRoad : public testing::Test {
 protected:
  // A fatal assertion can't be used in a constructor, so a failed start is only recorded here and
  // the test body still runs.
  HalfWayRoad() {
    EXPECT_TRUE(game.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
    game.Run(1);
  }
  void Go(std::initializer_list<const char*> buttons) {
    for (const char* button : buttons) game.Click(button);
    game.Run(0.5f);
  }
  void SignOut() {
    SignedOutSignal signOut;
    IEngine::NodesOfType<NodeWith<SessionComponent>>().First()->Entity->ScheduleEvent(signOut);
    // A failed assertion returns from this helper only; the calling test goes on.
    ASSERT_TRUE(game.Until([] { return !CurrentUser::Entity(); }));
  }
  void SignIn() {
    machine.Server.Player().SignIn("player");
    ASSERT_TRUE(game.Until([] { return CurrentUser::Entity() && GameRun::Shown("Home/Play"); }));
    game.Run(1);
    // If this window stayed open, the drag test would find the back key taken after signing in and
    // blame the screen it has just left.
    if (BackOverride::IsTaken()) ScreenStateManager::Instance()->Back();  // closes the daily tasks
    game.Run(0.5f);
  }
  static bool HasTooltip() { return TooltipPresenter::Instance()->Visible; }

  // Must stay declared before the game, which is built from it and has to be destroyed first.
  PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(HalfWayRoad, LeavingTheGarageClosesTheRenameWindow) {
  Go({"Bar/Garage", "Name/Edit"});
  EXPECT_TRUE(GameRun::Shown("Window/Input"));
  Go({"Bar/Home", "Bar/Garage"});
  EXPECT_FALSE(GameRun::Shown("Window/Input"));
  EXPECT_FALSE(GameRun::Shown("Vehicles/Hint"));
  // The entries must take clicks again, not just be visible.
  EXPECT_TRUE(GameRun::Shown("Window/Entries")->GetComponent<platform::CanvasGroup>()->BlocksRaycasts);
}

TEST_F(HalfWayRoad, LeavingTheScreenHidesTheTooltip) {
  Go({"Bar/Garage", "Sections/Looks", "Views/Upgrades"});
  MoveTo(GameRun::Shown("Column/Plate"));
  game.Run(0.5f);
  EXPECT_TRUE(HasTooltip());
  Tap(KeyCode::Escape);
  game.Run(0.5f);
  EXPECT_FALSE(HasTooltip());
}

TEST_F(HalfWayRoad, LeavingTheScreenClosesTheItemStats) {
  Go({"Bar/Garage", "Sections/Looks", "Views/Upgrades", "Hull/Total"});
  EXPECT_TRUE(GameRun::Shown("Stats/Content"));
  Tap(KeyCode::Escape);
  Go({"Sections/Looks", "Views/Upgrades"});
  EXPECT_FALSE(GameRun::Shown("Stats/Content"));
  Go({"Hull/Total"});
  Click(GameRun::Shown("Slot4"));
  game.Run(0.1f);
  EXPECT_FALSE(GameRun::Shown("Stats/Content")) << "a click elsewhere closes the stats";
}

/// Leaves each screen while the mouse button is held: with the back key, and by signing out.
TEST_F(HalfWayRoad, LeavingTheScreenEndsADrag) {
  // `Way` lists the clicks that lead from the home screen to the case, `Held` is the node pressed
  // by the mouse, and `Window` must be visible before leaving and gone afterwards.
  struct Case {
    std::vector<const char*> Way;
    const char *Held, *Window;
  };
  const Case cases[] = {{{"Bar/Modules", "Tabs/Hull"}, "ItemSlotView (copy)", "Upgrades/Window"},
                        {{"Bar/Garage", "Sections/Hulls"}, "Tiles/Content", "ItemCarousel/Tiles"},
                        {{"Bar/Garage", "Sections/Boosts"}, "ItemCard (copy)", "Boosts/Body"},
                        {{"Bar/Garage", "Sections/Looks", "Lists/Sprays", "Lists/Skins"}, "Side/List", "Looks/Side"},
                        {{"Bar/Garage", "Sections/Looks", "Views/Upgrades"}, "Column/Plate", "Upgrades/Module"},
                        {{"Bar/Store", "Tabs/Containers", "Offer/Look"}, "Contents/List", "Selected/Back"},
                        {{"Bar/Store", "Tabs/Containers", "Offer/Buy"}, "Confirmation/Primary", "ItemPurchase"}};
  for (const Case& each : cases) {
    // Every case runs twice, first with the back key and then with a sign-out. Both rounds end on
    // the home bar, where the next `Way` starts.
    for (bool signsOut : {false, true}) {
      for (const char* button : each.Way) game.Click(button);
      game.Run(0.5f);
      ASSERT_TRUE(GameRun::Shown(each.Held) && GameRun::Shown(each.Window)) << each.Window;
      MoveTo(GameRun::Shown(each.Held));
      game.Run(0.3f);
      PressMouse(0);
      game.Run(0.1f);
      // Moving 60 to the left and 40 along Y with the button down turns the press into a drag.
      MovePointer(Input::MousePosition().X - 60, Input::MousePosition().Y + 40);
      game.Run(0.1f);
      // The screen goes away before the button is released, so the drag can't rely on the release
      // to end it.
      signsOut ? SignOut() : Tap(KeyCode::Escape);
      game.Run(0.5f);
      ReleaseMouse(0);
      game.Run(0.1f);
      if (signsOut) SignIn();
      EXPECT_FALSE(GameRun::Shown(each.Window)) << each.Window;
      EXPECT_FALSE(HasTooltip()) << each.Window;
      EXPECT_FALSE(*DragItem::Source) << each.Window;
      EXPECT_FALSE(BackOverride::IsTaken()) << each.Window;
      game.Click("Bar/Home");
    }
  }
  EXPECT_FALSE(ErrorReporter::Shown());
}

/// Opening the screen again selects the first slot of the visible part, whichever slot was selected before.
TEST_F(HalfWayRoad, ReopeningTheScreenSelectsTheFirstModuleSlot) {
  const auto isOn = [](const char* slot) { return GameRun::Shown(slot)->GetComponent<platform::Toggle>()->IsOn(); };
  // Slot4 is selected, then the view is left and opened again. Slot3 must be on afterwards,
  // because the hull's visible slots start there, while those of the weapon start at Slot0.
  Go({"Bar/Garage", "Sections/Looks", "Views/Upgrades", "Slot4", "Views/Looks", "Views/Upgrades"});
  EXPECT_TRUE(isOn("Slot3"));
  Go({"Parts/Weapon", "Views/Upgrades"});
  EXPECT_TRUE(isOn("Slot0"));
  Go({"Parts/Hull", "Views/Upgrades"});
  EXPECT_TRUE(isOn("Slot3"));
}

}  // namespace
