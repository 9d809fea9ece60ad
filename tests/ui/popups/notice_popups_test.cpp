/*
 * Runs three popups through a simulated menu: a notice that closes on back, a notice that swallows
 * back until its button is clicked, and a message that asks for a value before showing it. Each
 * test wires the popup's parts in the Make callback, then drives it and reads back visibility,
 * menu state or text.
 */
#include "ui/popups/notice_popups.h"

#include "ui/menu/back_override.h"
#include "ui/widget_world.h"

namespace game {
namespace {

TEST(NoticePopup, GivesTheBackActionBackUnlessAnotherHasIt) {
  WidgetWorld world;
  auto notice = world.Make<NoticePopup>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Detail = Ui::Label(object, "Detail");
  });
  notice->Show(false);
  EXPECT_FALSE(IsShown(notice->Detail));
  world.Menu->Back();
  EXPECT_FALSE(IsShown(notice));
  EXPECT_FALSE(BackOverride::IsTaken());

  notice->Show(true);
  // From here the hold belongs to someone else, so hiding the notice must not clear it.
  BackOverride::Take(world.Menu, [] {});
  notice->Hide();
  EXPECT_TRUE(BackOverride::IsTaken());
}

TEST(LockingNotice, HoldsTheBackActionUntilItsButtonIsClicked) {
  WidgetWorld world;
  auto notice = world.Make<LockingNotice>([](auto& made, GameObject& object) {
    object.AddComponent<Animator>();
    made.Text = Ui::Label(object, "Text");
    made.CloseButton = Ui::AddButton(object, "Close");
  });
  // Home is put behind RoomList first, so that a Back which gets through shows up as a return to
  // Home.
  world.Menu->GoHome();
  world.Menu->GoToState(ScreenState::RoomList, true);
  notice->Show();
  world.Menu->Back();
  EXPECT_EQ(world.Menu->State(), ScreenState::RoomList);
  world.ClickOn(notice->CloseButton);
  world.Menu->Back();
  EXPECT_EQ(world.Menu->State(), ScreenState::Home);
}

TEST(ColoredValueMessage, AsksFirstAndThenColoursTheValue) {
  WidgetWorld world;
  // The placeholder stands twice, so replacing just its first occurrence would fail the test.
  world.SetText("renamed", "{value}, or {value}");
  auto popup = world.Make<ColoredValueMessage>([](auto& made, GameObject& object) {
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>();
    made.InputField = Ui::Add<InputField>(*(made.InputState = Ui::Child(object, "Input")), "Field");
    made.MessageText = Ui::Label(*(made.MessageState = Ui::Child(object, "Message")), "Text");
    made.ConfirmButton = Ui::Add<Button>(object, "Confirm");
    made.MessageKey = {"renamed"};
    made.ValueColour = {New<ColorPalette>(), 1};
    made.ValueColour.Palette->Entries = {{Color::Red, 1, true, true}};
    made.ValueColour.Palette->Rebuild();
  });
  EXPECT_TRUE(popup->InputField->IsFocused());
  EXPECT_FALSE(popup->ConfirmButton->Interactable());
  popup->Show("Ann");
  EXPECT_THAT(TextsIn(popup), ElementsAre("<color=#FF0000>Ann</color>, or <color=#FF0000>Ann</color>"));
  EXPECT_FALSE(IsShown(popup->InputState));
}

}  // namespace
}  // namespace game
