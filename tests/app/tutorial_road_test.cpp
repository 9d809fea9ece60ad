/*
 * Plays the tutorials and hints of the game for a new player and compares the pages on the screen
 * with the step messages that reach the server. TutorialDesk prepares the account with the names
 * in its static fields and records the messages in Heard. The fixture TutorialRoad sets those
 * fields before the account is shared and waits for the first sign of the tutorial; derived
 * fixtures only pass another name. The tests then follow the pages with NextPage and disturb them
 * with battles, invitations, closed windows and withdrawn items.
 */
#include <gmock/gmock.h>

#include "app/game_run.h"
#include "menus/navigation/store_tabs.h"
#include "model/items/module_components.h"
#include "model/user/current_user.h"
#include "platform/core/pattern.h"
#include "platform/graphics/material.h"
#include "platform/machine/testing.h"
#include "platform/ui/canvas_group.h"
#include "practice/practice_desk.h"
#include "practice/practice_party.h"
#include "practice/practice_stock.h"
#include "support/screen_check.h"
#include "tutorial/threshold_trigger.h"
#include "tutorial/tutorial_setup.h"
#include "ui/menu/back_override.h"
#include "ui/menu/screen_state_manager.h"
#include "ui/tutorial/tutorial_overlay.h"
#include "ui/tutorial/tutorial_panels.h"

namespace game {
namespace {

using test::GameRun;
using testing::ElementsAre;

/// Starts a tutorial for a new player, and records the game's messages about its steps.
class TutorialDesk : public PracticeDesk {
 public:
  // Static, because the server creates the desk and no test can pass arguments to it. It is off by
  // default, so that accounts in tests without a tutorial stay as they are.
  static inline bool Teaches = false;
  // One or several tutorial names, separated by commas without spaces.
  static inline std::string Taught;
  static inline TutorialDesk* Latest = nullptr;
  // Written in order of arrival: "11" when step 11 begins, "11 done" when it is completed, and
  // "all of 10" when tutorial 10 is finished.
  std::vector<std::string> Heard;

  explicit TutorialDesk(PracticePlayer& player) : PracticeDesk(player) {
    Latest = this;
    Answer<TutorialStepStateEvent>(
        [this](auto& step, auto&) { Heard.push_back(FormatText(step.Completed ? "{0} done" : "{0}", step.StepId)); });
    Answer<TutorialIdEvent>([this](auto& tutorial, auto&) { Heard.push_back(FormatText("all of {0}", tutorial.Id)); });
  }
  void ShareAccount() override {
    // The desk is registered for the whole program, so it also meets players who are to be taught
    // nothing.
    if (!Teaches) return;
    Client.Change<TutorialStepNamesComponent>(
        Player.User(), [](auto& tutorials) { tutorials.Names = TextPattern(",").Split(Taught); });
    // No hours played makes the account look new, whatever the practice player has otherwise.
    Client.Change<TutorialHistoryComponent>(Player.User(), [](auto& history) { history.HoursPlayed = 0; });
    Client.Add(Player.User(), Make<ThresholdComponent>([](auto& time) { time.Value = 1; }));
  }
};
PRACTICE_DESK(2, TutorialDesk);

class TutorialRoad : public testing::Test {
 protected:
  // The default argument makes this the default constructor that TEST_F needs; derived fixtures
  // pass their own tutorial.
  explicit TutorialRoad(std::string taught = "tutorials/first") {
    // The members are already built at this point, but the account is shared only while the game
    // runs. Both fields must therefore be set before the first wait.
    TutorialDesk::Teaches = true;
    TutorialDesk::Taught = std::move(taught);
    // A hint shows nothing until its occasion comes, so the wait has to be for the home screen;
    // the other tutorials open a step at once. The prefix also covers the list that begins with
    // the launcher.
    const bool isHint = TutorialDesk::Taught == "tutorials/rooms" || TutorialDesk::Taught == "tutorials/points" ||
                        TutorialDesk::Taught.starts_with("tutorials/launcher") ||
                        TutorialDesk::Taught == "tutorials/invitations";
    EXPECT_TRUE(game.Until([=] { return GameRun::Shown(isHint ? "Home/Play" : "Panels/Step") != nullptr; }));
  }
  // Runs before the game and the machine are destroyed, and keeps the tutorial out of tests that
  // use other fixtures.
  ~TutorialRoad() override { TutorialDesk::Teaches = false; }

  /// Waits for the next page of the tutorial, checks the screen, and returns the number of the page.
  std::string NextPage() {
    game.Until([] { return GameRun::Shown("Step/Text") != nullptr; }, 300);
    // Gives the page time to settle before the screen is checked for faults.
    game.Run(4);
    EXPECT_THAT(test::ScreenFaults(), testing::IsEmpty());
    EXPECT_TRUE(GameRun::Shown("Panels/Skip"));
    return GameRun::TextOf("Step/Page");
  }
  // Expects a battle that is just being entered. The menu bar has to vanish before the key is
  // pressed, because in the menu Escape has another effect, and its return marks the end of the
  // battle.
  void LeaveBattle() {
    ASSERT_TRUE(game.Until([] { return !GameRun::Shown("Bar/Home"); }));
    game.Run(5);
    Tap(KeyCode::Escape);
    game.Click("Buttons/Leave");
    ASSERT_TRUE(game.Until([] { return GameRun::Shown("Bar/Home") != nullptr; }));
  }
  // Hands the messages over and empties the list, so each check sees only what has arrived since
  // the previous one.
  static std::vector<std::string> Heard() { return std::exchange(TutorialDesk::Latest->Heard, {}); }

  test::PracticeMachine machine;
  GameRun game{machine};
};

TEST_F(TutorialRoad, TutorialLeadsToTheFirstBattle) {
  EXPECT_EQ(NextPage(), "1 / 4");
  EXPECT_THAT(GameRun::TextOf("Step/Text"), testing::StartsWith("Welcome!"));
  game.Click("Bar/Store");
  EXPECT_FALSE(GameRun::Shown("Tabs/Money")) << "the tutorial only opens the garage";
  game.Click("Bar/Garage");
  EXPECT_EQ(NextPage(), "2 / 4");
  game.Click("Step/Continue");
  EXPECT_EQ(NextPage(), "3 / 4");
  Tap(KeyCode::Home);
  EXPECT_FALSE(GameRun::Shown("Home/Play")) << "the tutorial teaches the button, so the key does nothing";
  game.Click("Bar/Home");
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Reward/Take") != nullptr; }, 100));
  game.Look("tutorial-reward");
  EXPECT_EQ(GameRun::TextOf("Reward/Count"), "x1");
  // Asks the server for the number of crates, since the window only shows how many were added.
  const ServerEntity* crates = machine.Server.Player().Desk<PracticeStock>().Owned(PracticeStock::Crate);
  EXPECT_EQ(crates->GetComponentOf<OwnedQuantityComponent>().Quantity, 3);
  game.Run(30);
  EXPECT_EQ(NextPage(), "4 / 4") << "the window closes by itself";
  // The reward is step 15. Nobody clicks here, so the server's messages come before "15 done"; the
  // next test clicks and gets the other order.
  EXPECT_THAT(Heard(), ElementsAre("11", "11 done", "12", "12 done", "13", "13 done", "15", "all of 15", "all of 10",
                                   "15 done", "14"));
  game.Click("Home/Play");
  ASSERT_TRUE(game.Until([] { return !GameRun::Shown("Bar/Home"); }));
  EXPECT_THAT(Heard(), ElementsAre("14 done", "all of 10"));
}

TEST_F(TutorialRoad, ThanksForTheRewardLeadOnAtOnce) {
  for (const char* button : {"Bar/Garage", "Step/Continue", "Bar/Home"}) {
    NextPage();
    game.Click(button);
  }
  ASSERT_TRUE(game.Until([] { return GameRun::Shown("Reward/Take") != nullptr; }, 100));
  // Throws away the messages up to the reward, so that the check below begins with the click.
  Heard();
  game.Click("Reward/Take");
  EXPECT_EQ(NextPage(), "4 / 4");
  EXPECT_THAT(Heard(), ElementsAre("15 done", "14"));
  game.Run(30);
  EXPECT_EQ(GameRun::TextOf("Step/Page"), "4 / 4") << "the server's answer comes too late to change anything";
  // The server still finishes the tutorial after the wait, but page 4 is already open and must not
  // begin again.
  EXPECT_THAT(Heard(), ElementsAre("all of 10"));
}

struct UpgradeTutorialRoad : TutorialRoad {
  UpgradeTutorialRoad() : TutorialRoad("tutorials/upgrades") {}
};

// Follows six steps on four pages, so not every step has a page of its own. The steps run in the
// order of the tutorial and not of their numbers: 25 comes before 23.
TEST_F(UpgradeTutorialRoad, TutorialTeachesHowToMountAModule) {
  EXPECT_EQ(NextPage(), "1 / 4");
  game.Click("Bar/Modules");
  EXPECT_EQ(NextPage(), "2 / 4");
  game.Click("Step/Continue");
  EXPECT_EQ(NextPage(), "3 / 4");
  game.Click("Steps/Unlock");
  EXPECT_EQ(NextPage(), "4 / 4");
  game.Click("ItemSlotView (copy)");
  game.Run(1);
  EXPECT_TRUE(GameRun::Shown("Weapon/Middle/Slots/First/ItemSlotView (copy)"));
  EXPECT_THAT(Heard(), ElementsAre("21", "21 done", "22", "22 done", "24", "24 done", "25", "25 done", "23", "23 done",
                                   "26", "26 done", "all of 20"));
  // The module that the player owns and the data that hold its points are separate entities, both
  // derived from the id 111. The points must match the first requirement exactly, which is why the
  // upgrade is offered.
  const auto& module = EntityLookup::GetEntityById(PracticeStock::OwnedOf(111));
  const auto& points =
      EntityLookup::GetEntityById(PracticeStock::DataOf(111)).GetComponentOf<ProgressPointsComponent>();
  EXPECT_EQ(points.Points, module.GetComponentOf<UpgradeLevelsComponent>().Levels.at(0).Requirement);
  EXPECT_TRUE(GameRun::Shown("Steps/Primary")) << "the window offers the upgrade at once";
  game.Click("Top/Buttons/Close");
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Upgrades/Window"));
}

TEST_F(UpgradeTutorialRoad, TutorialSkipsImpossibleSteps) {
  constexpr EntityId loader = 111;
  // Without this module the later steps have no object. The tutorial has to end by itself and
  // leave a window that can be closed, instead of waiting for a click that is impossible.
  machine.Server.Player().Client.Unshare(loader);
  NextPage();
  game.Click("Bar/Modules");
  EXPECT_EQ(NextPage(), "2 / 4");
  game.Click("Step/Continue");
  game.Run(4);
  EXPECT_THAT(Heard(), testing::Contains("all of 20"));
  game.Click("Top/Buttons/Close");
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Upgrades/Window"));
}

TEST_F(UpgradeTutorialRoad, ClosingTheWindowEndsTheTutorial) {
  for (const char* button : {"Bar/Modules", "Step/Continue"}) {
    NextPage();
    game.Click(button);
  }
  EXPECT_EQ(NextPage(), "3 / 4");
  Click(GameRun::Shown("Panels/Step"));  // next to the highlighted objects, which unlocks the window
  game.Run(0.5f);
  Click(GameRun::Shown("Top/Buttons/Close"));
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Panels/Step"));
  // The garage can be opened only if the ended tutorial has released the menu.
  game.Click("Bar/Garage");
  EXPECT_TRUE(GameRun::Shown("Sections/Hulls"));
}

TEST_F(UpgradeTutorialRoad, NoStepBeginsInAClosingWindow) {
  NextPage();
  Click(GameRun::Shown("Bar/Modules"));
  // The window is closed 0.45 seconds after the click that opens it, before step 22 can begin. The
  // step must neither start in the disappearing window nor be lost: it comes with the next visit.
  game.Run(0.45f);
  Click(GameRun::Shown("Top/Buttons/Close"));
  game.Run(1);
  EXPECT_THAT(Heard(), ElementsAre("21", "21 done"));
  game.Click("Bar/Modules");
  EXPECT_EQ(NextPage(), "2 / 4");
}

TEST_F(UpgradeTutorialRoad, InvitationIntoARoomUnlocksTheMenu) {
  NextPage();
  game.Click("Bar/Modules");
  EXPECT_EQ(NextPage(), "2 / 4");
  // Closes the windows directly, as an invitation does, without a click that the tutorial could
  // react to.
  BackOverride::CloseAll();
  game.Run(2);
  EXPECT_FALSE(GameRun::Shown("Panels/Step"));
  game.Click("Bar/Garage");
  EXPECT_TRUE(GameRun::Shown("Sections/Hulls"));
}

TEST_F(UpgradeTutorialRoad, TutorialContinuesWithTheSameModuleAfterABattle) {
  for (const char* button : {"Bar/Modules", "Step/Continue"}) {
    NextPage();
    game.Click(button);
  }
  EXPECT_EQ(NextPage(), "3 / 4");
  // Interrupts the tutorial after the module was chosen and before it is unlocked. The next visit
  // has to resume on page 3 with that choice kept, since the click on the button for unlocking
  // must still work.
  machine.Server.Player().EnterBattle();
  LeaveBattle();
  game.Run(1);
  game.Click("Bar/Modules");
  EXPECT_EQ(NextPage(), "3 / 4");
  game.Click("Steps/Unlock");
  EXPECT_EQ(NextPage(), "4 / 4");
}

struct StoreTutorialRoad : TutorialRoad {
  StoreTutorialRoad() : TutorialRoad("tutorials/store") {}
};

TEST_F(StoreTutorialRoad, TutorialLeadsFromCratesToTheNextHull) {
  EXPECT_EQ(NextPage(), "1 / 4");
  game.Click("Bar/Store");
  EXPECT_EQ(NextPage(), "2 / 4");
  game.Click("Tabs/Containers");
  EXPECT_EQ(NextPage(), "3 / 4");
  game.Click("Step/Continue");
  EXPECT_EQ(NextPage(), "4 / 4");
  EXPECT_EQ(GameRun::TextOf("Details/Name"), "MEDIUM HULL");
  game.Click("Step/Continue");
  game.Click("Message/More");
  game.Click("Message/Confirm");
  game.Run(1);
  EXPECT_TRUE(GameRun::Shown("Tabs/Featured")) << "the store shows the offer";
  // Eleven steps lie behind four pages. The order is not that of the numbers: 38 comes after 33,
  // and 29 is the last step although its number is the lowest.
  EXPECT_THAT(Heard(), ElementsAre("31", "31 done", "32", "32 done", "33", "33 done", "38", "38 done", "34", "34 done",
                                   "39", "39 done", "35", "35 done", "36", "36 done", "30", "30 done", "37", "37 done",
                                   "29", "29 done", "all of 30"));
  game.Click("Bar/Garage");
  game.Click("Sections/Weapons");
  EXPECT_EQ(GameRun::TextOf("Details/Name"), "LIGHT GUN") << "the menu can be used again";
}

TEST_F(StoreTutorialRoad, TutorialSkipsAPageThatIsAlreadyOpen) {
  NextPage();
  // The tab is chosen before the store opens, so the request of page 2 is already fulfilled and
  // the tutorial goes from page 1 to page 3.
  MenuTabsPanel::SelectTab(static_cast<int>(StoreTab::Containers));
  game.Click("Bar/Store");
  EXPECT_EQ(NextPage(), "3 / 4");
}

TEST_F(StoreTutorialRoad, TutorialContinuesWhenTheNextHullIsNotSold) {
  // Withdraws the hull that the last page would normally present. The page has to come
  // nevertheless.
  machine.Server.Player().Client.Unshare(101);
  for (const char* button : {"Bar/Store", "Tabs/Containers", "Step/Continue"}) {
    NextPage();
    game.Click(button);
  }
  EXPECT_EQ(NextPage(), "4 / 4");
}

struct HintRoad : TutorialRoad {
  HintRoad() : TutorialRoad("tutorials/rooms") {}
};

TEST_F(HintRoad, HintClosesWithTheNextClickOrKey) {
  game.Click("Bar/Battle");
  EXPECT_THAT(GameRun::TextOf("Hint/Bubble/Text"), testing::StartsWith("Do you play with friends?"));
  Tap(KeyCode::Escape);
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Hint/Bubble") || GameRun::Shown("LeaveDialog")) << "a hint closes without a question";
  EXPECT_TRUE(GameRun::Shown("Home/Play"));
  // The hint counts as completed although it was closed with a key, which is why the second click
  // on the button below shows nothing.
  EXPECT_THAT(Heard(), ElementsAre("41", "41 done", "all of 40"));
  game.Click("Bar/Battle");
  EXPECT_FALSE(GameRun::Shown("Hint/Bubble"));
}

struct LauncherHintRoad : TutorialRoad {
  LauncherHintRoad() : TutorialRoad("tutorials/launcher") {}
};

// The first visit shows no hint, because the gun is missing, and must not use the hint up. Once
// the gun is owned and mounted, the next visit shows it.
TEST_F(LauncherHintRoad, HintAboutTiltingWaitsForTheLauncher) {
  game.Click("Bar/Garage");
  EXPECT_FALSE(GameRun::Shown("Hint/Bubble"));
  game.Click("Bar/Home");
  PracticeStock& stock = machine.Server.Player().Desk<PracticeStock>();
  // The gun has to be given before it can be mounted.
  stock.Give(PracticeStock::LauncherGun, 1);
  stock.Mount(PracticeStock::LauncherGun);
  game.Click("Bar/Garage");
  EXPECT_THAT(GameRun::TextOf("Hint/Bubble/Text"), testing::StartsWith("Your gun can be tilted."));
  game.Look("launcher-hint");
}

struct TwoHintsRoad : TutorialRoad {
  TwoHintsRoad() : TutorialRoad("tutorials/launcher,tutorials/levels") {}
};

TEST_F(TwoHintsRoad, SecondHintWaitsForTheNextVisit) {
  game.Run(1);  // until the account is shared
  PracticeStock& stock = machine.Server.Player().Desk<PracticeStock>();
  stock.Give(PracticeStock::LauncherGun, 1);
  stock.Mount(PracticeStock::LauncherGun);
  // Collects the texts of both visits, because the order of the two hints is not part of the
  // check. Each visit contributes the one bubble on the screen, so both texts appear only if the
  // hints are spread over the visits.
  std::string texts;
  for (int visit = 1; visit <= 2; ++visit) {
    game.Click("Bar/Garage");
    game.Run(0.5f);
    texts += GameRun::TextOf("Hint/Bubble/Text");
    game.Click("Bar/Home");
  }
  EXPECT_THAT(texts,
              testing::AllOf(testing::HasSubstr("Your gun can be tilted."), testing::HasSubstr("Battles raise")));
}

struct PointsHintRoad : TutorialRoad {
  PointsHintRoad() : TutorialRoad("tutorials/points") {}
};

TEST_F(PointsHintRoad, HintAboutUpgradesWaitsForEnoughPoints) {
  constexpr EntityId loader = 111;
  game.Run(1);  // until the account is shared
  game.Click("Bar/Modules");
  // Selects the module, unlocks it and selects it again, so that the player owns it but lacks the
  // points for an upgrade.
  for (const char* control : {"UpgradableItemRow (copy)", "Steps/Unlock", "UpgradableItemRow (copy)"}) {
    game.Click(control);
    game.Run(1);
  }
  game.Click("Top/Buttons/Close");
  game.Click("Bar/Garage");
  EXPECT_FALSE(GameRun::Shown("Hint/Bubble"));
  game.Click("Bar/Home");
  ServerClient& client = machine.Server.Player().Client;
  // Raises the points on the server while the player is outside the garage; the hint is expected
  // on the next visit.
  client.Change<ProgressPointsComponent>(client.Get(PracticeStock::DataOf(loader)),
                                         [](auto& progress) { progress.Points = 100; });
  game.Click("Bar/Garage");
  EXPECT_THAT(GameRun::TextOf("Hint/Bubble/Text"), testing::StartsWith("Your first module has enough points"));
}

struct InvitationHintRoad : TutorialRoad {
  InvitationHintRoad() : TutorialRoad("tutorials/invitations") {}
};

TEST_F(InvitationHintRoad, HintDoesNotCoverTheInvitation) {
  // The home screen can be visible before the account is there, and the invitations need a
  // connected user.
  ASSERT_TRUE(game.Until([] { return GameRun::IsConnected() && CurrentUser::Entity(); }));
  game.Run(1);
  machine.Server.Player().Desk<PartyDesk>().Invite(912, "Badger");
  // A second invitation makes the stack higher, so the hint has to find room beside both.
  machine.Server.Player().Desk<PartyDesk>().Invite(913, "Anvil");
  game.Run(2);
  EXPECT_THAT(GameRun::TextOf("Hint/Bubble/Text"), testing::StartsWith("If you accept"));
  game.Look("invitation-hint");
}

TEST_F(TutorialRoad, InvitationInterruptsTheTutorial) {
  NextPage();
  game.Click("Bar/Garage");
  EXPECT_EQ(NextPage(), "2 / 4");
  const Ref<CanvasGroup> menu = ScreenStateManager::Instance()->GetComponent<CanvasGroup>();
  EXPECT_EQ(menu->Alpha, 0) << "only the vehicle is visible";
  machine.Server.Player().Desk<PartyDesk>().Invite(912, "Badger");
  game.Run(1.5f);
  // The tutorial hides the menu with its transparency. An invitation has to bring the menu back
  // for the answer, and after the answer it must be hidden again.
  EXPECT_EQ(menu->Alpha, 1);
  Click(GameRun::Shown("Answers/Decline"));
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Answers/Decline"));
  EXPECT_EQ(menu->Alpha, 0);
  EXPECT_EQ(NextPage(), "2 / 4") << "the click on the invitation does not continue the tutorial";
  machine.Server.Player().Desk<PartyDesk>().Invite(913, "Anvil");
  game.Run(1.5f);
  // The same key would normally ask whether to leave the tutorial. Here the invitation takes it
  // first, so no question may appear.
  Tap(KeyCode::Escape);
  game.Run(0.5f);
  EXPECT_FALSE(GameRun::Shown("Answers/Decline") || GameRun::Shown("LeaveDialog"))
      << "the key only declines the invitation";
}

TEST_F(TutorialRoad, AbandonedTutorialDoesNotReturnAfterABattle) {
  NextPage();
  // Reads the material anew on each call, since the opacity of the veil changes while the question
  // is open. After the choice to stay, it must return to exactly the earlier value.
  const auto veil = [] { return TutorialOverlay::Instance()->DimMaterial->GetColor(TutorialOverlay::TintProperty).A; };
  const float before = veil();
  EXPECT_GT(before, 0.5f);
  Tap(KeyCode::Escape);
  game.Click("LeaveDialog/Body/Stay");
  game.Run(1);
  EXPECT_EQ(veil(), before);
  Tap(KeyCode::Escape);
  game.Click("LeaveDialog/Body/Leave");
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("Panels/Step"));
  game.Click("Home/Play");
  LeaveBattle();
  game.Run(2);
  EXPECT_FALSE(GameRun::Shown("Panels/Step"));
}

TEST_F(TutorialRoad, KeyForLeavingSkipsStepsWithTheSwitch) {
  // With this argument, Escape completes the step instead of asking whether to leave. The switch
  // is set after the start, so it must be read when the key is pressed.
  ApplicationData().Arguments.emplace_back(TutorialStepPanel::SkipSwitch);
  EXPECT_EQ(NextPage(), "1 / 4");
  Tap(KeyCode::Escape);
  game.Run(1);
  EXPECT_FALSE(GameRun::Shown("LeaveDialog/Body/Leave"));
  game.Click("Bar/Garage");
  EXPECT_EQ(NextPage(), "2 / 4");
}

TEST_F(TutorialRoad, TutorialContinuesAfterABattle) {
  NextPage();
  game.Click("Bar/Garage");
  EXPECT_EQ(NextPage(), "2 / 4");
  // The battle interrupts page 2. Opening the garage again brings the same page back, and the
  // tutorial can go on from there to page 3.
  machine.Server.Player().EnterBattle();
  LeaveBattle();
  game.Run(1);
  game.Click("Bar/Garage");
  EXPECT_EQ(NextPage(), "2 / 4");
  game.Click("Step/Continue");
  EXPECT_EQ(NextPage(), "3 / 4");

  // A new sign-in shares the account anew while the desk still teaches, so the tutorial begins
  // again at page 1.
  machine.Server.Player().SignOut();
  game.Click("SignIn/Password");
  Type("practice\r");
  EXPECT_EQ(NextPage(), "1 / 4");
}

}  // namespace
}  // namespace game
