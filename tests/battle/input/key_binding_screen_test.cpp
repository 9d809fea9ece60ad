/*
 * Plays through the key binding screen: a row starts to listen, and the next key it accepts is
 * saved and drives the action at once. The panel ties the rows together, showing a notice while
 * two of them share a key, and a reset event on its entity brings the defaults back. A last test
 * checks how key codes turn into text.
 */
#include "battle/input/key_binding_screen.h"

#include "battle/camera/camera_world.h"
#include "battle/input/action_names.h"
#include "battle/input/input_bindings.h"
#include "battle/input/key_text.h"
#include "platform/ui/event_system.h"

using namespace game;
using test::CameraWorld;

namespace {

class KeyBindingScreenTest : public testing::Test {
 protected:
  // The rows are children of the panel's object and exist before the first frame. The panel is
  // then added to an entity, on which the reset event is scheduled later.
  KeyBindingScreenTest() {
    screen = GameObject::Create("Screen", [&](GameObject& object) {
      notice = object.Child("Notice");
      object.AddComponent<KeyBindingPanel>()->ConflictNotice = notice;
      forward = Row(object, DriveActions::Forward);
      backward = Row(object, DriveActions::Backward);
    });
    world.Frame();
    entity = &world.Engine().CreateEntity("Screen");
    entity->AddComponent(screen->GetComponent<KeyBindingPanel>());
  }
  static Ref<KeyBindingRow> Row(GameObject& screen, std::string_view action) {
    std::string name(action);
    Ref<KeyBindingRow> row = screen.Child(name)->AddComponent<KeyBindingRow>();
    // One name serves as query and as action, so the forward row edits the binding that Drives
    // asks about.
    row->Entries = {{{name}, {"Drive", name}}};
    return row;
  }
  // Press and release get a frame each, so that both are noticed.
  void Strike(KeyCode key) {
    Press(key);
    world.Frame();
    Release(key);
    world.Frame();
  }
  bool Drives(KeyCode key) {
    Press(key);
    world.Frame();
    bool isHeld = Injected<IInputService>()->IsActionHeld(DriveActions::Forward);
    Release(key);
    world.Frame();
    return isHeld;
  }
  std::string Text(const Ref<KeyBindingRow>& row) { return row->Label->Content(); }

  CameraWorld world;
  Ref<GameObject> screen, notice;
  Ref<KeyBindingRow> forward, backward;
  IEntity* entity;
};

}  // namespace

TEST_F(KeyBindingScreenTest, RowsTakeKeysAndMarkConflicts) {
  EXPECT_EQ(Text(forward), "W");
  EXPECT_FALSE(notice->ActiveSelf());
  forward->StartListening();
  Strike(KeyCode::G);
  EXPECT_EQ(Text(forward), "G");
  EXPECT_FALSE(forward->Listening());
  EXPECT_TRUE(Drives(KeyCode::G));
  EXPECT_FALSE(Drives(KeyCode::W));
  // A second set of bindings, given the default W, takes the saved G on registration.
  InputBindings fresh;  // of the next run
  fresh.RegisterBinding(std::make_shared<InputBinding>(
      InputBinding{.Query = {"Forward"}, .Action = {"Drive", "Forward"}, .Keys = {KeyCode::W}}));
  EXPECT_EQ(fresh.FindBinding({"Drive", "Forward"}, {"Forward"})->Keys[0], KeyCode::G);

  backward->StartListening();
  // Sharing G marks both rows; moving one of them to H must clear the mark on the other as well.
  Strike(KeyCode::G);
  EXPECT_TRUE(forward->Conflict() && backward->Conflict() && notice->ActiveSelf());
  backward->StartListening();
  Strike(KeyCode::H);
  EXPECT_FALSE(forward->Conflict() || backward->Conflict() || notice->ActiveSelf());

  world.Engine().ScheduleEventOfType<KeyBindingResetEvent>(*entity);
  EXPECT_EQ(Text(forward), "W");
  EXPECT_EQ(Text(backward), "S");
  EXPECT_TRUE(Drives(KeyCode::W));
}

TEST_F(KeyBindingScreenTest, SomeKeysAreNotTaken) {
  Ref<Animator> animator = forward->GetComponent<Animator>();
  forward->StartListening();
  // F1 is refused and the row goes on listening, while Escape ends listening; neither changes W.
  Strike(KeyCode::F1);
  EXPECT_EQ(Text(forward), "W");
  EXPECT_EQ(animator->Writes().back().Name, KeyBindingRow::RejectTrigger);
  EXPECT_TRUE(forward->Listening());
  Strike(KeyCode::Escape);
  EXPECT_FALSE(forward->Listening());
  EXPECT_TRUE(Drives(KeyCode::W));

  forward->StartListening();
  backward->StartListening();
  // Backspace clears the key instead of becoming it and, unlike an accepted key, does not end
  // listening, so K still arrives.
  Strike(KeyCode::Backspace);
  EXPECT_EQ(Text(forward), "");
  EXPECT_EQ(forward->KeyCode(), KeyCode::None);
  EXPECT_FALSE(forward->Conflict()) << "rows without a key share nothing";
  Strike(KeyCode::K);
  EXPECT_EQ(Text(forward), "K") << "it went on listening";
}

TEST_F(KeyBindingScreenTest, TheKeyThatChoosesARowIsNotTakenAndTheNewOneDoesNotMoveTheSelection) {
  const auto menu = GameObject::Create("Menu")->AddComponent<EventSystem>();
  // Return is already down when the row starts to listen, as if it had just chosen the row, so it
  // must not become the new key.
  Press(KeyCode::Return);
  world.Frame();
  forward->StartListening();
  world.Frame();
  EXPECT_EQ(Text(forward), "W");
  Release(KeyCode::Return);
  world.Frame();

  Press(KeyCode::UpArrow);
  world.Frame();
  EXPECT_EQ(forward->KeyCode(), KeyCode::UpArrow);
  world.Frame();
  // Navigation would move the selection with the arrow that was just bound, so it stays off until
  // the release.
  EXPECT_FALSE(menu->SendNavigationEvents) << "the arrow is still held";
  Release(KeyCode::UpArrow);
  world.Frame();
  EXPECT_TRUE(menu->SendNavigationEvents);
}

TEST(KeyText, NamesKeys) {
  using enum KeyCode;
  EXPECT_EQ(KeyText::ForKeyCode(None), "");
  EXPECT_EQ(KeyText::ForKeyCode(Minus), KeyText::ForKeyCode(KeypadMinus));
  EXPECT_EQ(KeyText::ForKeyCode(Alpha7), "7");
  EXPECT_EQ(KeyText::ForKeyCode(Keypad7), "Num 7");
  // Mouse buttons are counted from 0 in the code and from 1 in the text.
  EXPECT_EQ(KeyText::ForKeyCode(Mouse0), "Mouse 1");
  EXPECT_EQ(KeyText::ForKeyCode(LeftShift), "LeftShift");
}
