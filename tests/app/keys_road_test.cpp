/*
 * Drives the menus with keys and checks bindings and selection. The first test assigns keys on the
 * settings page and resets them. The other two move the selection with arrow keys, open things
 * with Return and check where the selection goes. Each test starts a fresh game and waits for the
 * main menu, and time has to pass after a key before its effect is read.
 */
#include <gtest/gtest.h>

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/input/input_start.h"
#include "battle/input/key_binding_screen.h"
#include "game_run.h"
#include "platform/machine/testing.h"
#include "platform/ui/button.h"
#include "platform/ui/event_system.h"
#include "platform/ui/pointer_reach.h"
#include "platform/ui/testing.h"
#include "ui/popups/popup_base.h"

using namespace game;
using test::GameRun;

TEST(KeysRoad, PlayerChangesAndResetsAKey) {
  test::PracticeMachine machine;
  GameRun run(machine);
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
  run.Run(2);
  run.Click("Bar/Settings");
  run.Click("Tabs/Keys");
  const std::string_view forward = "KeyForward/Value/Keys/First";
  EXPECT_EQ(GameRun::TextOf(forward), "W");
  EXPECT_EQ(GameRun::TextOf("KeySlot2/Value/Keys/First"), "2");
  EXPECT_FALSE(GameRun::Shown("KeyConflict")) << "two actions have the same default key";
  // An action that has a key must have a row on the page or be one of these exceptions. A new
  // binding without a row therefore fails in the loop below.
  std::set<std::string> listed{"DisplayMode", "CloseChat"};  // actions whose keys cannot be changed
  for (const auto& row : Object::FindObjectsOfType<KeyBindingRow>()) listed.insert(row->Entries[0].Action.Name);
  for (const auto& set : {VehicleBindings(), HudBindings()}) {
    for (const InputBinding& binding : set->GetComponent<BindingSet>()->Bindings)
      EXPECT_TRUE(binding.Keys.empty() || listed.contains(binding.Action.Name)) << binding.Action.Name;
  }
  EXPECT_EQ(GameRun::TextOf("KeySwitchCameraMode/Value/Keys/First"), "M");
  EXPECT_EQ(GameRun::TextOf("KeyLeaveBattle/Value/Keys/First"), "Escape");

  run.Click(forward);
  run.Look("key-waits");
  // The key is held and not tapped, so that the action already counts as held right after the key
  // was assigned.
  Press(KeyCode::X);  // already used to turn the turret
  run.Run(0.1f);
  EXPECT_EQ(GameRun::TextOf(forward), "X");
  EXPECT_TRUE(Injected<IInputService>()->IsActionHeld(DriveActions::Forward));
  EXPECT_TRUE(GameRun::Shown("KeyConflict"));
  Release(KeyCode::X);

  run.Click(forward);
  // The same label is kept for all three looks at its colour: before the refused key, after it,
  // and once the mark is gone.
  const auto shown = GameRun::Shown(forward)->GetComponentInChildren<Text>();
  const Color usual = shown->Color();
  platform::Tap(KeyCode::F5);
  run.Run(0.1f);
  EXPECT_NE(shown->Color(), usual) << "this key is refused";
  platform::Tap(KeyCode::Escape);
  run.Run(1);
  EXPECT_EQ(shown->Color(), usual);

  // The page has to stay open both when the key goes down and when it comes up, so time passes
  // after each. Home comes last and is the key that remains.
  for (KeyCode key : {KeyCode::Escape, KeyCode::Home}) {
    run.Click("KeyBackward/Value/Keys/First");
    Press(key);
    run.Run(0.1f);
    Release(key);
    run.Run(0.5f);
    EXPECT_TRUE(GameRun::Shown(forward)) << "the key is assigned, and does not close the page";
  }
  EXPECT_EQ(GameRun::TextOf("KeyBackward/Value/Keys/First"), "Home");

  // The button can be used while a key differs from its default, and the reset itself has to
  // disable it.
  const Ref<Button> reset = GameRun::Shown("AllKeys/Value/Reset")->GetComponent<Button>();
  EXPECT_TRUE(reset->Interactable());
  run.Click("AllKeys/Value/Reset");
  EXPECT_FALSE(reset->Interactable()) << "there is nothing left to reset";
  EXPECT_EQ(GameRun::TextOf(forward), "W");
  EXPECT_FALSE(GameRun::Shown("KeyConflict"));
}

TEST(KeysRoad, ArrowKeysReachWhatAKeyHasOpened) {
  test::PracticeMachine machine;
  GameRun run(machine);
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
  run.Run(2);
  const auto press = [&](KeyCode key, float seconds = 1) {
    platform::Tap(key);
    run.Run(seconds);
  };
  // The control is tested first: with nothing selected and a path that is not shown, two empty
  // references would compare as equal.
  const auto selected = [](std::string_view path) {
    const auto control = EventSystem::Current()->CurrentSelectedGameObject();
    return control && control == GameRun::Shown(path);
  };

  press(KeyCode::LeftArrow);  // shows the selection
  // The selection is put on a known button. Return moves it into what opens, and Escape has to
  // bring it back.
  GameRun::Shown("Chat/Open")->GetComponent<Button>()->Select();
  press(KeyCode::Return);
  EXPECT_TRUE(selected("InputArea/Input"));
  press(KeyCode::Escape);
  EXPECT_TRUE(selected("Chat/Open"));

  run.Click("Bar/Players");
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Texts/More") != nullptr; }, 300));
  // Kept as an object, because the selection after Escape is compared with this very button.
  const Ref<GameObject> more = GameRun::Shown("Texts/More");
  press(KeyCode::LeftArrow);  // shows the selection
  more->GetComponent<Button>()->Select();
  press(KeyCode::Return);
  EXPECT_TRUE(selected("PlayerMenu (copy)/OwnProfile"));
  // No click gave the menu a position, so it has to take its place from the button, less than 250
  // away from it.
  EXPECT_LT(Vector2::Distance(ScreenPointOf(GameRun::Shown("PlayerMenu (copy)/OwnProfile")), ScreenPointOf(more)), 250);
  run.Look("player-menu-by-key");
  press(KeyCode::Escape);
  EXPECT_EQ(EventSystem::Current()->CurrentSelectedGameObject(), more);

  GameRun::Shown("PrizeRow (copy)/Choose")->GetComponent<Button>()->Select();
  press(KeyCode::Return);
  // The arrow key tries to leave the open window. The selection has to stay on a control inside a
  // popup.
  press(KeyCode::RightArrow);
  const Ref<GameObject> answer = EventSystem::Current()->CurrentSelectedGameObject();
  ASSERT_TRUE(answer);
  EXPECT_TRUE(answer->GetComponentInParent<PopupBase>()) << answer->Name() << " is behind the window";
  press(KeyCode::Escape);
  EXPECT_TRUE(selected("PrizeRow (copy)/Choose")) << "the player continues where the window was opened";

  run.Click("Bar/Battle");
  run.Click("Rooms/List");
  // After Return the next arrow key has to lead into the details of the chosen room, and not along
  // the list.
  for (KeyCode key : {KeyCode::DownArrow, KeyCode::Return, KeyCode::RightArrow}) press(key);
  const Ref<GameObject> side = EventSystem::Current()->CurrentSelectedGameObject();
  ASSERT_TRUE(side);
  EXPECT_EQ(side->GetTransform()->Parent()->Name(), "Details") << side->Name();
}

TEST(KeysRoad, ModuleIsUnlockedAndMountedWithoutTheMouse) {
  test::PracticeMachine machine;
  GameRun run(machine);
  ASSERT_TRUE(run.Until([] { return GameRun::Shown("Home/Play") != nullptr; }));
  run.Run(2);
  run.Click("Bar/Modules");
  run.Run(1);
  const auto press = [&](KeyCode key) {
    platform::Tap(key);
    run.Run(1);
  };
  const auto choose = [&](std::string_view control) {
    GameRun::Shown(control)->GetComponent<Selectable>()->Select();
    press(KeyCode::Return);
  };
  press(KeyCode::DownArrow);  // shows the selection
  // The first choice selects the module, the second unlocks it, and choosing its row again mounts
  // it.
  for (const char* control : {"UpgradableItemRow (copy)", "Steps/Unlock", "UpgradableItemRow (copy)"}) choose(control);
  EXPECT_TRUE(GameRun::Shown("UpgradableItemRow (copy)/Mounted"));

  // Fewer rows fit into a low window, so the next row can lie outside the visible part until the
  // list scrolls. The layout gets time to settle before the key is pressed.
  platform::Resize(1280, 720);
  run.Run(0.3f);
  press(KeyCode::DownArrow);
  const Ref<GameObject> next = EventSystem::Current()->CurrentSelectedGameObject();
  ASSERT_TRUE(next);
  EXPECT_NE(next, GameRun::Shown("UpgradableItemRow (copy)"));
  EXPECT_TRUE(PointerReach::Includes(*next)) << "the list follows the selection";

  // Choosing the slot that holds the module takes it out again.
  choose("Slots/First");
  EXPECT_FALSE(GameRun::Shown("UpgradableItemRow (copy)/Mounted"));
}
