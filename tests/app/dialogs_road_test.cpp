/*
 * Checks that the menu's windows, popups and tutorial steps open, close and give way to one
 * another correctly. The fixture brings the game to the signed-in menu before each test, and the
 * tests then click objects by their path and let frames pass until something is shown or gone.
 * Where no button leads to a situation, they create it directly: by adding a component to the
 * user, sending an engine event or signing the player out on the practice server. Closing a window
 * can take some frames, which is why its absence is awaited with Disappears.
 */
#include <gtest/gtest.h>

#include "account/login/sign_in.h"
#include "app/autopilot/self_sign_in.h"
#include "app/game_run.h"
#include "app/scenes/error_reporter.h"
#include "menus/account/user_level_view.h"
#include "menus/navigation/menu_flow.h"
#include "menus/navigation/store_tabs.h"
#include "menus/players/friend_popup.h"
#include "menus/rewards/level_rewards.h"
#include "platform/machine/testing.h"
#include "platform/ui/button.h"
#include "practice/practice_player.h"
#include "practice/practice_stock.h"
#include "services/boot/engine_access.h"
#include "tutorial/menu_steps.h"
#include "ui/menu/screen_state.h"
#include "ui/menu/screen_state_manager.h"

namespace game {
namespace {

using test::GameRun;

class DialogsRoad : public testing::Test {
 protected:
  // The connection, the user entity and the end of the login screen are awaited together, since
  // any one of them alone would let a test start too early. If the wait fails, the test body is
  // not run.
  void SetUp() override {
    ASSERT_TRUE(game.Until([] { return GameRun::IsConnected() && CurrentUser::Entity() && !GameRun::Shown("Login"); }));
    game.Run(1);
  }
  // Returns false if the object is still shown when the limit of 120 is reached, so the caller's
  // check fails instead of hanging.
  bool Disappears(std::string_view path) {
    return game.Until([&] { return !GameRun::Shown(path); }, 120);
  }

  // Must stay above the game, which is built with it and has to be destroyed before it.
  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(DialogsRoad, SigningOutNeedsAConfirmation) {
  PracticeAccess::SignsInByItself() = false;
  game.Click("Bar/SignOut");
  game.Click("SignOutDialog/Answers/No");
  EXPECT_TRUE(Disappears("SignOutDialog"));
  EXPECT_FALSE(GameRun::Shown("Login"));
  game.Click("Bar/SignOut");
  game.Click("SignOutDialog/Answers/Yes");
  EXPECT_TRUE(game.Until([] { return GameRun::Shown("SignIn") != nullptr; }, 600));
}

// Runs 4 ways through the menu with 2 kinds of sign-out, 8 rounds in one game. A round ends signed
// in at the home screen, which is where the next one starts clicking.
TEST_F(DialogsRoad, MenuForgetsTheAccountAfterASignOut) {
  using Way = std::vector<std::string_view>;
  for (const Way& way : {Way{"Bar/Garage", "Sections/Hulls"}, Way{"Bar/Garage", "Sections/Looks"},
                         Way{"Bar/Garage", "Sections/Looks", "Views/Upgrades", "Bar/Settings"}, Way{"Bar/Modules"}}) {
    for (bool isAsked : {true, false}) {  // signed out by the player, or by the server without a request
      SCOPED_TRACE(way.back());
      for (auto button : way) game.Click(button);
      game.Run(0.5f);
      // Held across the sign-out to show that this very menu is destroyed: the reference turns
      // false once its object is gone.
      const Ref<ScreenStateManager> menu = ScreenStateManager::Instance();
      IEntity& session = *IEngine::NodesOfType<NodeWith<SessionComponent>>().First()->Entity;
      if (isAsked) {
        EngineAccess::SendEvent(SignedOutSignal(), session);
      } else {
        machine.Server.Player().SignOut();
      }
      // Keeps input coming while the menu is taken down. Every third frame, starting with frame 0,
      // presses Home and the others Escape, and the scroll direction changes with each frame, so
      // leftover handlers would have a chance to act on a vanished account.
      for (int frame = 0; frame < 60; ++frame) {
        platform::Scroll(frame % 2 ? 1 : -1);
        platform::Tap(frame % 3 ? KeyCode::Escape : KeyCode::Home);
        game.Frame();
      }
      ASSERT_TRUE(game.Until([] { return GameRun::Shown("SignIn") != nullptr; }));
      EXPECT_FALSE(menu) << "the next account gets a new menu";
      EXPECT_FALSE(ScreenStateManager::Instance()->HasHistory());
      machine.Server.Player().SignIn("player");
      ASSERT_TRUE(game.Until([] { return CurrentUser::Entity() && GameRun::Shown("Home/Play"); }));
      ASSERT_FALSE(ErrorReporter::Shown());
    }
  }
}

TEST_F(DialogsRoad, QuittingNeedsAConfirmation) {
  game.Click("Bar/Quit");
  game.Run(0.5f);
  // Frame returns true as long as the game goes on. The open question alone must not end it; the
  // answer Yes does, as the next call shows.
  EXPECT_TRUE(game.Runtime().Frame(0.01f));
  game.Click("QuitDialog/Answers/Yes");
  EXPECT_FALSE(game.Runtime().Frame(0.01f));
}

TEST_F(DialogsRoad, NewLevelWindowClosesWithItsButtonOrTheBackKey) {
  IEntity& user = *CurrentUser::Entity();
  // Stands in for a level gained on the server by putting the rewards component on the user, which
  // opens the window.
  auto rise = [&](int level) {
    user.AddComponentOf<LevelRewardsComponent>([&](auto& rewards) {
      rewards.Level = level;
      rewards.Gained = {{level, 106, 1}, {level, PracticeStock::Crate, 3}};
      // Lists three levels on either side of the new one. For level 7 that is 4 to 10, with as
      // many crates as the level's number, and the first entry is the "4 LEVEL" read below.
      for (int each = level - 3; each <= level + 3; ++each) rewards.All.push_back({each, PracticeStock::Crate, each});
    });
    game.Run(0.5f);
  };
  rise(7);
  EXPECT_EQ(GameRun::TextOf("NewLevel/Levels"), "4 LEVEL");
  game.Click("NewLevel/Close");
  EXPECT_TRUE(Disappears("NewLevel"));
  // Closing has to take the component away as well, because the next rise adds it again.
  ASSERT_FALSE(user.HasComponentOf<LevelRewardsComponent>());
  rise(8);
  platform::Tap(KeyCode::Escape);
  EXPECT_TRUE(Disappears("NewLevel"));
  EXPECT_FALSE(user.HasComponentOf<LevelRewardsComponent>());

  // Opens the question first and the level window after it, so the two overlap and the later one
  // must receive the click.
  game.Click("Bar/SignOut");
  game.Run(0.5f);
  rise(9);
  game.Click("NewLevel/Close");
  EXPECT_TRUE(Disappears("NewLevel")) << "the new level is in front of the question";
  game.Click("SignOutDialog/Answers/No");
  EXPECT_TRUE(Disappears("SignOutDialog"));
}

TEST_F(DialogsRoad, PopupAtThePointerCanBeClicked) {
  auto presenter = TooltipPresenter::Instance();
  presenter->ShowAt({600, 500, 0}, EntryPopupData{}, EntryPopupPrefab(), false);
  bool isPressed = false;
  presenter->View->CurrentContent->GetComponent<EntryActionPopup>()->Action1->OnClick.AddListener(
      [&] { isPressed = true; });
  game.Run(0.5f);
  platform::Click(presenter->View->CurrentContent->GetComponent<EntryActionPopup>()->Action1->GetGameObject());
  game.Run(0.1f);
  EXPECT_TRUE(isPressed);
  // A click on an action also closes the popup, without a separate call to hide it.
  EXPECT_FALSE(presenter->Visible);

  const auto leaveScreen = [] { ScreenStateManager::Instance()->GoToState(ScreenState::Settings, true); };
  const auto openWindow = [&] { platform::Click(GameRun::Shown("Bar/Quit")); };
  // Changing the screen and opening a window over it are separate ways to leave the popup behind,
  // and both must hide it. The wrappers give the two lambdas a common type.
  for (const std::function<void()>& leave : {std::function<void()>(leaveScreen), std::function<void()>(openWindow)}) {
    presenter->ShowAt({600, 500, 0}, EntryPopupData{}, EntryPopupPrefab(), false);
    game.Run(0.5f);
    EXPECT_TRUE(presenter->Visible);
    leave();
    game.Run(0.5f);
    EXPECT_FALSE(presenter->Visible);
  }
}

TEST_F(DialogsRoad, TutorialStepsCanControlTheMenu) {
  auto data = std::make_shared<TutorialStepData>();
  data->Entity = CurrentUser::Entity()->Share();
  auto reopen = [&] { EngineAccess::SendEventToBoundEntity<ScreenReopenedEvent>(data->Entity); };
  const Ref<GameObject> steps = GameObject::Create("Steps");
  auto outside = steps->AddComponent<OutsideStoreCondition>();
  auto store = steps->AddComponent<StoreTabStep>();
  // Sent before Show, so the condition must still hold afterwards. The same event sent again after
  // Show makes it fail.
  reopen();
  store->Show(data);
  EXPECT_TRUE(outside->IsSatisfied(0)) << "reopenings before the step begins are ignored";
  reopen();
  game.Run(0.5f);
  EXPECT_FALSE(outside->IsSatisfied(0));
  EXPECT_EQ(MenuTabsPanel::PendingTab(), 1);

  auto click = steps->AddComponent<ClickingStep>();
  click->Pressed = GameRun::Shown("Bar/Settings")->GetComponent<Button>();
  // Show presses the button itself. No frame runs before the check, so the screen has to change
  // within this call.
  click->Show(data);
  EXPECT_EQ(ScreenStateManager::Instance()->State(), ScreenState::Settings);
}

}  // namespace
}  // namespace game
