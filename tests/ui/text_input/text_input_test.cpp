/*
 * Drives text fields and buttons with simulated keys and clicks, and checks the resulting text,
 * caret, selection and events. MakeField builds the field, and a test adds the components under
 * test to it or its neighbours. Keys go to what the EventSystem has selected, so a test selects a
 * field or button before it taps a key. Event counts add up over a test, so a later check includes
 * the earlier events.
 */
#include "extras/ui/buttons/key_toggle.h"
#include "extras/ui/input/cancel_key.h"
#include "extras/ui/input/double_click.h"
#include "ui/input/click_anywhere.h"
#include "ui/text_input/form_keys.h"
#include "ui/text_input/input_field_adapter.h"
#include "ui/text_input/input_text_transformer.h"
#include "ui/text_input/text_focus.h"
#include "ui/widget_world.h"

namespace {

// The extra components are added after the adapter is built, so that they can look it up on the
// same object.
Ref<InputFieldAdapter> MakeField(WidgetWorld& world, const GameObject::Build& more = {}, Vector2 position = {}) {
  return world.Make(
      {200, 30},
      [&](GameObject& object) {
        auto field = InputFieldAdapter::Build(object);
        if (more) more(object);
        return field;
      },
      position);
}

Ref<GameObject> SelectedObject() { return EventSystem::Current()->CurrentSelectedGameObject(); }

TEST(InputFieldAdapter, TypingSendsEventsToTheEntity) {
  WidgetWorld world;
  auto field = MakeField(world);
  world.ClickOn(field);
  EXPECT_TRUE(TextFocus::IsEditingText());
  Type("ab");
  world.Frames(3);
  EXPECT_EQ(field->Text(), "ab");
  // Both letters arrive in one call, yet each sends its own change event.
  EXPECT_EQ(world.Count("InputTextChangedEvent"), 2);
  world.TapKey(KeyCode::Return);
  EXPECT_EQ(world.Count("InputEditEndedEvent"), 1);

  field->SetHint("too short");
  EXPECT_TRUE(field->HintAnimator->GetBool(InputFieldAdapter::HintFlag));
  EXPECT_EQ(field->TmpHintLabel->Content(), "too short");
}

TEST(InputFieldAdapter, UsesThePlaceholderOfAPlainField) {
  WidgetWorld world;
  Ref<Text> placeholder;
  // This object has a plain InputField with a placeholder and none of the parts that Build
  // creates, so the adapter has to work with the legacy field.
  auto field = world.Make<InputFieldAdapter>([&](auto&, GameObject& object) {
    object.AddComponent<InputField>()->SetPlaceholder(placeholder = Ui::Label(object, "Placeholder"));
  });
  EXPECT_TRUE(field->UsesLegacyField());
  EXPECT_TRUE(field->SetPlaceholderText("name"));
  field->SetText("x");
  // The placeholder shows only while the field is empty.
  EXPECT_THAT(TextsIn(field), IsEmpty());
  field->SetText("");
  EXPECT_THAT(TextsIn(field), ElementsAre("name"));

  bool wasFocused = false;
  // The flag is read inside the callback, so the test also proves that the callback runs after the
  // field has got the focus.
  field->FocusNextFrame([&] { wasFocused = field->Field()->IsFocused(); });
  world.Frame();
  EXPECT_TRUE(wasFocused);
  // Without a field of either kind there is no text to read, and the adapter throws instead of
  // returning an empty one.
  EXPECT_THROW(world.Make<InputFieldAdapter>()->Text(), NullReferenceError);
}

TEST(InputFieldAdapter, ADoubleClickSelectsAllAgain) {
  WidgetWorld world;
  auto field = MakeField(world, [](GameObject& object) {
    object.AddComponent<InputRefocusOnDoubleClick>()->Adapter = object.GetComponent<InputFieldAdapter>();
  });
  field->SetText("abc");
  field->Field()->Select();
  world.Run(1);
  // Setting the caret first collapses the selection left by an earlier call. After two clicks the
  // selection must span 3 characters, the length of "abc". The last wait keeps the second click
  // from pairing with the first click of the next call.
  auto selectsAll = [&](float gap) {
    field->Field()->SetCaretPosition(1);
    field->GetComponent<InputRefocusOnDoubleClick>()->OnPointerClick(nullptr);
    world.Run(gap);
    field->GetComponent<InputRefocusOnDoubleClick>()->OnPointerClick(nullptr);
    world.Run(1);
    return std::abs(field->Field()->SelectionAnchorPosition() - field->Field()->SelectionFocusPosition()) == 3;
  };
  EXPECT_FALSE(selectsAll(0.4f));
  EXPECT_TRUE(selectsAll(0.1f));
}

// Turns one character into three, so the text grows by more than was typed.
class Dots : public InputTextTransformer {
  std::string Prepare(const std::string& text) override { return text; }
  std::string MapChar(char32_t character, int) override {
    return character == U'…' ? "..." : platform::ToText(character);
  }
};

TEST(InputTextTransformer, TheCaretStaysBehindAReplacedCharacter) {
  WidgetWorld world;
  auto field = MakeField(world, [](GameObject& object) { object.AddComponent<Dots>(); });
  field->SetText("äz");
  field->Field()->Select();
  field->Field()->SetCaretPosition(1);
  Type("…");
  world.Frames(2);
  EXPECT_EQ(field->Text(), "ä...z");
  // The caret stood at 1 and the replacement is 3 characters long, hence 4. Positions count
  // characters, not bytes: the first letter alone takes two bytes in UTF-8.
  EXPECT_EQ(field->Field()->CaretPosition(), 4);
}

// Prepare takes out the spaces of the previous pass, so that MapChar can count bare digits and put
// a space before the digits at index 4, 8 and so on. Without it the old spaces would be counted
// and doubled.
class Groups : public InputTextTransformer {
  std::string Prepare(const std::string& text) override { return ReplaceAll(text, " ", ""); }
  std::string MapChar(char32_t character, int index) override {
    return (index > 0 && index % 4 == 0 ? " " : "") + platform::ToText(character);
  }
};

TEST(InputTextTransformer, TheCaretKeepsItsPlaceWhenSpacesAreInserted) {
  WidgetWorld world;
  const auto field = MakeField(world, [](GameObject& object) { object.AddComponent<Groups>(); });
  field->SetText("5100000000000008");
  field->Field()->Select();
  // The field shows "5100 0000 0000 0008", and 7 is behind the second digit of the second group.
  // Backspace removes that digit and 7 takes its place, giving "5100 07", so the caret ends at 7
  // again.
  field->Field()->SetCaretPosition(7);
  Type("\b7");
  world.Frames(2);
  EXPECT_EQ(field->Text(), "5100 0700 0000 0008");
  EXPECT_EQ(field->Field()->CaretPosition(), 7);
}

TEST(Hotkeys, ReturnSubmitsAFieldWithAButtonAndTabSkipsDisabledFields) {
  WidgetWorld world;
  auto submit = world.Make({100, 30}, [](GameObject& object) { return Ui::AddButton(object, "Submit"); }, {0, -150});
  int submitted = 0;
  submit->OnClick.AddListener([&] { ++submitted; });
  auto name = MakeField(world);
  name->GetTransform()->Parent()->GetGameObject()->AddComponent<TabNavigation>();
  // This field lies between the other two and cannot be selected, so Tab has to pass over it.
  MakeField(world, {}, {0, -50})->Field()->SetInteractable(false);
  auto password = MakeField(
      world, [&](GameObject& object) { object.AddComponent<TmpHotkeyButton>()->SubmitTarget = submit; }, {0, -100});

  name->Field()->Select();
  world.TapKey(KeyCode::Tab);
  EXPECT_EQ(SelectedObject(), password->GetGameObject());
  world.TapKey(KeyCode::Return);
  EXPECT_EQ(submitted, 1);
  EXPECT_TRUE(password->Field()->IsFocused());

  Press(KeyCode::LeftShift);
  world.TapKey(KeyCode::Tab);
  Release(KeyCode::LeftShift);
  EXPECT_EQ(SelectedObject(), name->GetGameObject());
  // The name field has no hotkey button, so Return moves on to the next field, as Tab does. The
  // password field does have one, and must not react to the same key press.
  world.TapKey(KeyCode::Return);
  EXPECT_EQ(SelectedObject(), password->GetGameObject());
  EXPECT_EQ(submitted, 1) << "the key that selects a field must not submit the field";

  submit->SetInteractable(false);
  const auto close =
      world.Make({100, 30}, [](GameObject& object) { return Ui::AddButton(object, "Close"); }, {0, -200});
  world.TapKey(KeyCode::Return);
  EXPECT_EQ(SelectedObject(), close->GetGameObject()) << "a disabled button cannot submit the field";

  // Now two components listen for Tab, and they must not take a step each. In the second pass only
  // this one is left, and it sits on the button instead of around the fields.
  submit->GetGameObject()->AddComponent<TabNavigation>();
  for (bool areTwo : {true, false}) {
    name->Field()->Select();
    world.TapKey(KeyCode::Tab);
    EXPECT_EQ(SelectedObject(), password->GetGameObject()) << (areTwo ? "one key, one step" : "from outside, too");
    if (areTwo) Object::Destroy(name->GetTransform()->Parent()->GetComponent<TabNavigation>());
    world.Frame();
  }

  // In this line mode Return keeps the field selected instead of moving on.
  name->Field()->LineType = InputLineType::MultiLineSubmit;
  name->Field()->Select();
  world.TapKey(KeyCode::Return);
  EXPECT_EQ(SelectedObject(), name->GetGameObject())
      << "Return sends a chat message, and the player types the next one";
}

TEST(Hotkeys, TheReturnThatOpensAFormDoesNotSubmitIt) {
  WidgetWorld world;
  const auto add = [&](float y) {
    return world.Make({100, 30}, [](GameObject& object) { return Ui::AddButton(object, "B"); }, {0, y});
  };
  // The button "next" lies between the field and "submit". In the pass without a hotkey button, it
  // is where Return would move the selection if the field took the key that opened it.
  const Ref<Button> opener = add(100), submit = add(-100), next = add(-50);
  int submitted = 0;
  submit->OnClick.AddListener([&] { ++submitted; });
  next->GetGameObject()->AddComponent<TabNavigation>();
  for (bool hasButton : {true, false}) {
    const auto field = MakeField(world, [&](GameObject& object) {
      if (hasButton) object.AddComponent<TmpHotkeyButton>()->SubmitTarget = submit;
    });
    // The old listener refers to the field of the previous pass, which is gone by now, so it must
    // be removed before Return clicks the opener again.
    opener->OnClick.RemoveAllListeners();
    opener->OnClick.AddListener([&] { field->Field()->Select(); });
    opener->Select();
    world.TapKey(KeyCode::Return);
    EXPECT_EQ(submitted, 0);
    EXPECT_TRUE(field->Field()->IsFocused());
    Object::Destroy(field->GetGameObject());
    world.Frame();
  }
}

TEST(Hotkeys, ReturnDoesNotSubmitAFieldBehindAWindow) {
  WidgetWorld world;
  const auto submit = world.Make({100, 30}, [](GameObject& object) { return Ui::AddButton(object, "Submit"); });
  int submitted = 0;
  submit->OnClick.AddListener([&] { ++submitted; });
  const auto field = MakeField(
      world, [&](GameObject& object) { object.AddComponent<TmpHotkeyButton>()->SubmitTarget = submit; }, {0, -100});
  field->Field()->Select();
  // The window is added last and is large enough to cover both the button and the field. The field
  // keeps its selection, so only the cover stops the first Return.
  const auto window = world.Make({600, 600}, [](GameObject& object) { return object.AddComponent<Image>(); });
  world.TapKey(KeyCode::Return);
  EXPECT_EQ(submitted, 0);
  window->GetGameObject()->SetActive(false);
  world.TapKey(KeyCode::Return);
  EXPECT_EQ(submitted, 1);
}

TEST(Hotkeys, CancelIsNotSentWhileTyping) {
  WidgetWorld world;
  world.Make<ButtonEventSender<DoubleClickEvent>>()->Target = world.Lobby->Share();
  auto field = MakeField(world);
  // The first pass sends the one event. The second pass expects the same total, because Cancel is
  // ignored while the field is being edited.
  for (bool isTyping : {false, true}) {
    if (isTyping) field->Field()->Select();
    PressButton("Cancel");
    world.Frames(2);
    EXPECT_EQ(world.Count("DoubleClickEvent"), 1);
  }
  world.TapKey(KeyCode::Escape);
  EXPECT_FALSE(field->Field()->IsFocused());
  EXPECT_EQ(world.Count("DoubleClickEvent"), 1) << "the key has ended the editing";
  world.TapKey(KeyCode::Escape);
  EXPECT_EQ(world.Count("DoubleClickEvent"), 2);
}

TEST(Hotkeys, OnlyArrowKeysMoveTheSelection) {
  WidgetWorld world;
  int presses = 0;
  const auto add = [&](float x) {
    const Ref<Button> button =
        world.Make({100, 30}, [](GameObject& object) { return Ui::AddButton(object, "B"); }, {x, 0});
    button->OnClick.AddListener([&] { ++presses; });
    return button;
  };
  const Ref<Button> left = add(0), right = add(200);
  EventSystem::Current()->SubmitsUnseen = false;
  world.ClickOn(left);
  MovePointer(1, 1);
  // The text contains w, a, s and d, a space and a return character. As typed text they must
  // neither move the selection nor press the button, so the one press comes from the click above.
  Type("what a sad day\r");
  world.Frames(3);
  EXPECT_EQ(SelectedObject(), left->GetGameObject());
  EXPECT_EQ(presses, 1);

  const Color plain = right->GetComponent<Image>()->Color();
  world.TapKey(KeyCode::RightArrow);
  EXPECT_EQ(SelectedObject(), right->GetGameObject());
  // The selected button is highlighted, so its color differs from the one read before the key.
  EXPECT_NE(right->GetComponent<Image>()->Color(), plain);
  world.TapKey(KeyCode::Return);
  EXPECT_EQ(presses, 2);

  // The image has the size and place of the left button and is added later, so it covers that
  // button.
  world.Make({100, 30}, [](GameObject& object) { return object.AddComponent<Image>(); });
  world.TapKey(KeyCode::LeftArrow);
  EXPECT_EQ(SelectedObject(), right->GetGameObject()) << "the other button is covered";
}

TEST(Hotkeys, ADoubleClickSendsNoSingleClick) {
  WidgetWorld world;
  auto trigger = world.Make<ClickOrDoubleClick>([](auto&, GameObject& object) { object.AddComponent<Image>(); });
  trigger->Target = world.Lobby->Share();
  int singles = 0;
  trigger->OnSingleClick.AddListener([&] { ++singles; });
  world.ClickOn(trigger, 0, 2);
  // A click with another mouse button must not count as a single click. The wait that follows lets
  // a pending one run out before the next step.
  world.ClickOn(trigger, 1);
  world.Run(0.5f);
  world.ClickOn(trigger);
  // A second click could still follow, so the single click is held back at first and reported
  // after the wait.
  EXPECT_EQ(singles, 0);
  world.Run(0.25f);
  EXPECT_EQ(singles, 1);
  EXPECT_EQ(world.Count("DoubleClickEvent"), 1);
}

TEST(Hotkeys, AClickAnywhereSendsOneEvent) {
  WidgetWorld world;
  auto trigger = world.Make<ClickAnywhereTrigger>([](auto& made, auto&) { made.Armed = true; });
  trigger->Entity = world.Lobby->Share();
  // The button stays down for three frames, but only the press itself counts.
  PressMouse(0);
  world.Frames(3);
  EXPECT_EQ(world.Count("ClickedAnywhereEvent"), 1);

  world.Make<KeyToggle>([&](auto& made, auto&) { made.Key = KeyCode::F1, made.Target = trigger->GetGameObject(); });
  // The trigger starts out shown, so the first tap hides it and the second brings it back.
  for (bool shown : {false, true}) {
    world.TapKey(KeyCode::F1);
    EXPECT_EQ(IsShown(trigger), shown);
  }
}

}  // namespace
