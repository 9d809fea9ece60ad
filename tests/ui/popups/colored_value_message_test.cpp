/*
 * Checks the two states of ColoredValueMessage: first a focused input with a disabled confirm
 * button, then, after Show, the message in place of the input.
 */
#include "ui/popups/colored_value_message.h"

#include "ui/widget_world.h"

namespace game {
namespace {

TEST(ColoredValueMessage, ShowsTheInputFirstAndThenTheColouredValue) {
  WidgetWorld world;
  world.SetText("renamed", "{value}, or {value}");
  auto popup = world.Make<ColoredValueMessage>([](auto& made, GameObject& object) {
    object.AddComponent<CanvasGroup>();
    object.AddComponent<Animator>();
    // The inner assignment creates and stores the state object first, so the field becomes its
    // child.
    made.InputField = Ui::Add<InputField>(*(made.InputState = Ui::Child(object, "Input")), "Field");
    made.MessageText = Ui::Label(*(made.MessageState = Ui::Child(object, "Message")), "Text");
    made.ConfirmButton = Ui::Add<Button>(object, "Confirm");
    made.MessageKey = {"renamed"};
    made.ValueColour = {New<ColorPalette>(), 1};
    made.ValueColour.Palette->Entries = {{Color::Red, 1, true, true}};
    // The entries were assigned directly, so the palette is rebuilt after them.
    made.ValueColour.Palette->Rebuild();
  });
  EXPECT_TRUE(popup->InputField->IsFocused());
  EXPECT_FALSE(popup->ConfirmButton->Interactable());
  popup->Show("Ann");
  // Both places of {value} are filled, each with its own colour tags.
  EXPECT_THAT(TextsIn(popup), ElementsAre("<color=#FF0000>Ann</color>, or <color=#FF0000>Ann</color>"));
  EXPECT_FALSE(IsShown(popup->InputState));
}

}  // namespace
}  // namespace game
