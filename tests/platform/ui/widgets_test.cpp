/*
 * Checks the interactive controls with simulated mouse and keyboard input. The base fixture
 * creates an event system and a canvas, and derived fixtures add a focused input field or a scroll
 * view. Input is queued by helpers such as Click, Tap and Type and takes effect in the next frame,
 * so tests run a frame before they look at the result. Callbacks usually record what they are told
 * in a list, so that the order and the number of the events can be compared. The last test
 * destroys the whole canvas from within various callbacks.
 */
#include <gtest/gtest.h>

#include "platform/core/game_object.h"
#include "platform/machine/cursor.h"
#include "platform/machine/testing.h"
#include "platform/machine/text_entry.h"
#include "platform/runtime/runtime.h"
#include "platform/ui/testing.h"

using namespace platform;

namespace {

class WidgetsTest : public testing::Test {
 protected:
  WidgetsTest() {
    events = GameObject::Create("events")->AddComponent<EventSystem>();
    canvas = GameObject::Create("canvas")->AddComponent<Canvas>();
    canvas->GetGameObject()->AddComponent<GraphicRaycaster>();
  }

  // Adds an image before the control, which gives the pointer something to hit. Positions count
  // from the centre of the canvas, which is at (960, 540) on the screen.
  template <class T>
  Ref<T> Make(const std::string& name, const Vector2& position = {}, const Vector2& size = {100, 100}) {
    auto object = GameObject::Create(name);
    object->GetTransform()->SetParent(canvas->GetTransform(), false);
    auto rect = object->AddComponent<Image>()->GetRectTransform();
    rect->SetAnchoredPosition(position);
    rect->SetSizeDelta(size);
    return object->AddComponent<T>();
  }
  Ref<GameObject> Selected() { return events->CurrentSelectedGameObject(); }

  std::vector<std::string> told;  // declared before the runtime, because fields still add to it when they are destroyed
  Runtime runtime;
  Ref<EventSystem> events;
  Ref<Canvas> canvas;
};

}  // namespace

TEST_F(WidgetsTest, ButtonsAnswerOnlyWhileTheyAreInteractable) {
  auto button = Make<Button>("button");
  int clicks = 0;
  button->OnClick.AddListener([&] { ++clicks; });
  // The frame places the new button before the first click needs its position.
  runtime.Frame(0.01f);
  // Returns how many clicks were counted during this one click, so the checks do not depend on the
  // earlier total.
  auto click = [&] {
    int before = clicks;
    Click(button);
    runtime.Frame(0.01f);
    return clicks - before;
  };
  EXPECT_EQ(click(), 1);
  EXPECT_EQ(Selected(), button->GetGameObject());
  Tap(KeyCode::Return);
  runtime.Frame(0.01f);
  EXPECT_EQ(clicks, 2) << "Return clicks the selected button";
  // The window is created after the button and has an image of 400 by 400 at the same place, so it
  // lies on top. The button stays selected, but the key must not reach it.
  const auto window = Make<CanvasGroup>("window", {}, {400, 400});
  runtime.Frame(0.01f);
  Tap(KeyCode::Return);
  runtime.Advance(0.02f, 0.01f);
  EXPECT_EQ(clicks, 2) << "a window covers the button";
  Object::Destroy(window->GetGameObject());
  runtime.Frame(0.01f);

  button->SetInteractable(false);
  // Disabling the button removes the selection at once, without a frame.
  EXPECT_FALSE(Selected());
  EXPECT_EQ(click(), 0);
  // The result tells that a handler was found, not that it did anything: the count stays the same.
  EXPECT_TRUE(ExecuteEvents::Execute<ISubmitHandler>(button->GetGameObject(), nullptr));
  EXPECT_EQ(clicks, 2);
  button->SetInteractable(true);
  auto group = canvas->GetGameObject()->AddComponent<CanvasGroup>();
  group->Interactable = false;
  // The first method returns the button's own setting. The second one also considers the groups
  // above it.
  EXPECT_TRUE(button->Interactable());
  EXPECT_FALSE(button->IsInteractable());
  EXPECT_EQ(click(), 0);
  button->OnClick.Invoke();
  EXPECT_EQ(clicks, 3) << "calling the event directly always works";
  // The button's own group cuts it off from the canvas group, which is still not interactable.
  button->GetGameObject()->AddComponent<CanvasGroup>()->IgnoreParentGroups = true;
  EXPECT_EQ(click(), 1);
  Click(button, 1);
  runtime.Frame(0.01f);
  EXPECT_EQ(clicks, 4) << "the right mouse button does not click";
}

TEST_F(WidgetsTest, AToggleGroupTurnsOffTheOthersBeforeTheEvent) {
  auto group = GameObject::Create("group")->AddComponent<ToggleGroup>();
  std::vector<std::string> told;
  std::vector<Ref<Toggle>> toggles;
  for (std::string name : {"a", "b", "c"}) {
    auto toggle = toggles.emplace_back(Make<Toggle>(name));
    toggle->SetGroup(group);
    // The name is copied because the loop variable ends before the events come. The callback reads
    // the second toggle, so no toggle may change before the loop has created it.
    toggle->OnValueChanged.AddListener(
        [&, name](bool on) { told.push_back(name + (on ? " on" : " off") + (toggles[1]->IsOn() ? ", b is on" : "")); });
  }
  toggles[0]->SetIsOn(true);
  told.clear();
  toggles[1]->SetIsOn(true);
  // The event of the toggle that goes off comes first, yet it already sees the new one on. The
  // group must therefore update the states before it calls listeners.
  EXPECT_EQ(told, (std::vector<std::string>{"a off, b is on", "b on, b is on"}));
  EXPECT_EQ(group->ActiveToggles(), std::vector{toggles[1]});

  told.clear();
  toggles[1]->SetIsOn(false);
  // The request is refused without an event, so listeners do not see a change that did not last.
  EXPECT_TRUE(toggles[1]->IsOn()) << "one toggle of the group must stay on";
  EXPECT_TRUE(told.empty());
  group->AllowSwitchOff = true;
  toggles[1]->SetIsOn(false);
  EXPECT_FALSE(group->AnyTogglesOn());
}

TEST_F(WidgetsTest, SlidersClampAndFollowThePointer) {
  auto slider = Make<Slider>("slider", {0, 0}, {200, 20});
  std::vector<float> told;
  slider->OnValueChanged.AddListener([&](float value) { told.push_back(value); });
  slider->SetMaxValue(10);
  slider->SetValue(20);
  slider->SetValue(10);
  slider->SetMaxValue(8);
  slider->SetMinValue(2);
  // The value 20 is clamped to 10 and reported, and setting 10 again changes nothing. The lower
  // maximum pushes the value to 8, and the new minimum leaves it there.
  EXPECT_EQ(told, (std::vector<float>{10, 8})) << "only real changes are reported";

  runtime.Frame(0.01f);
  // The slider is 200 wide and starts at 860, so this is its middle: 2 + 0.5 * 6 = 5. The later
  // move by 5 pixels gives 105 / 200 = 0.525, which is 2 + 0.525 * 6 = 5.15.
  MovePointer(960, 540);
  PressMouse(0);
  runtime.Frame(0.01f);
  EXPECT_EQ(slider->Value(), 5);
  auto fill = Make<Image>("fill");
  slider->SetFill(fill);
  EXPECT_EQ(fill->FillAmount(), 0.5f) << "5 is in the middle between 2 and 8";
  MovePointer(965, 540);
  runtime.Frame(0.01f);
  EXPECT_NEAR(slider->Value(), 5.15f, 1e-4f) << "sliders have no drag threshold";
  EXPECT_NEAR(fill->FillAmount(), 0.525f, 1e-4f);
}

TEST_F(WidgetsTest, ScrollbarsFollowTheMiddleOfTheirHandle) {
  auto bar = Make<Scrollbar>("bar", {0, 0}, {200, 20});
  // The handle is half as long as the bar, 100 of 200, and can therefore move by 100. The pointer
  // is 125 from the left end. With its middle there, the handle starts at 75, which is the value
  // 0.75.
  bar->Size = 0.5f;
  runtime.Frame(0.01f);
  MovePointer(960 + 25, 540);
  PressMouse(0);
  runtime.Frame(0.01f);
  EXPECT_EQ(bar->Value(), 0.75f);
}

TEST_F(WidgetsTest, DropdownsShowTheChosenOption) {
  auto dropdown = Make<Dropdown>("dropdown");
  dropdown->CaptionText = GameObject::Create("caption")->AddComponent<Text>();
  std::vector<int> told;
  dropdown->OnValueChanged.AddListener([&](int value) { told.push_back(value); });
  dropdown->AddOptions(std::vector<std::string>{"Low", "High"});
  EXPECT_EQ(dropdown->CaptionText->Content(), "Low");
  // The index is clamped to the last option, 1, and this value is reported.
  dropdown->SetValue(7);
  EXPECT_EQ(dropdown->CaptionText->Content(), "High");
  // Clearing the options resets the value to 0 without an event, as the single entry in the list
  // shows.
  dropdown->ClearOptions();
  EXPECT_EQ(dropdown->Value(), 0);
  EXPECT_EQ(told, std::vector<int>{1});
}

TEST_F(WidgetsTest, TheSelectionMovesWithTheKeys) {
  auto middle = Make<Button>("middle"), right = Make<Button>("right", {200, 10}), up = Make<Button>("up", {20, 200}),
       far = Make<Button>("far", {600, 0});
  EXPECT_EQ(middle->FindSelectableOnRight(), right);
  EXPECT_EQ(middle->FindSelectableOnUp(), up);
  EXPECT_FALSE(middle->FindSelectableOnLeft());
  // With wrapping, a search that finds nothing on the left continues from the other side and ends
  // at the control farthest to the right.
  middle->SetNavigation({.Mode = NavigationMode::Horizontal, .Wrap = true});
  EXPECT_EQ(middle->FindSelectableOnLeft(), far);
  Make<Button>("above", {60, 90});
  EXPECT_EQ(middle->FindSelectableOnRight(), right) << "the next control in the row comes before a nearer one above";
  // Explicit navigation ignores positions: the target below is a button that lies to the right.
  middle->SetNavigation({.Mode = NavigationMode::Explicit, .Down = far});
  middle->Select();
  Press(KeyCode::DownArrow);
  runtime.Frame(0.01f);
  EXPECT_EQ(Selected(), far->GetGameObject());
  // Deactivating the selected object clears the selection immediately.
  far->GetGameObject()->SetActive(false);
  EXPECT_FALSE(Selected());
}

namespace {

// The counter is 1 while the object is selected and 0 otherwise, provided that the two events come
// in pairs.
struct SelectionWitness : UIBehaviour, ISelectHandler, IDeselectHandler {
  int Selections = 0;
  std::function<void()> OnLeft;
  void OnSelect(BaseEventData*) override { ++Selections; }
  void OnDeselect(BaseEventData*) override {
    // The counter is lowered before the callback runs, because the callback may select something
    // else or destroy this object.
    --Selections;
    if (OnLeft) OnLeft();
  }
};

}  // namespace

TEST_F(WidgetsTest, TheSelectionCanChangeInItsOwnEvent) {
  auto a = Make<SelectionWitness>("a"), b = Make<SelectionWitness>("b"), c = Make<SelectionWitness>("c");
  events->SetSelectedGameObject(a->GetGameObject());
  // While the selection moves from a to b, a redirects it to c. This nested change must win, and b
  // must not be left with a selection event that has no counterpart.
  a->OnLeft = [&] { events->SetSelectedGameObject(c->GetGameObject()); };
  events->SetSelectedGameObject(b->GetGameObject());
  EXPECT_EQ(Selected(), c->GetGameObject());
  EXPECT_EQ((std::vector{a->Selections, b->Selections, c->Selections}), (std::vector{0, 0, 1}));
}

namespace {

// Starts with a field that has been clicked and is being edited. Its three listeners write to one
// list, which shows the order between the kinds of events.
class InputFieldTest : public WidgetsTest {
 protected:
  InputFieldTest() {
    field = Make<InputField>("field");
    field->OnValueChanged.AddListener([this](const std::string& text) { told.push_back("text " + text); });
    field->OnSubmit.AddListener([this](const std::string& text) { told.push_back("submit " + text); });
    field->OnEndEdit.AddListener([this](const std::string& text) { told.push_back("end " + text); });
    // The field needs one frame before it can be clicked and another one in which the click is
    // handled.
    runtime.Frame(0.01f);
    Click(field);
    runtime.Frame(0.01f);
  }
  void Typed(std::string_view text) {
    platform::Type(text);
    runtime.Frame(0.01f);
  }
  // Presses and releases one key and runs two frames. A modifier pressed before stays down until
  // the test releases it, so it applies to several calls.
  void Pressed(KeyCode key) {
    Tap(key);
    runtime.Advance(0.02f, 0.01f);
  }

  Ref<InputField> field;
};

}  // namespace

TEST_F(InputFieldTest, AcceptsTypedTextAndSubmitsWithReturn) {
  EXPECT_TRUE(field->IsFocused());
  int caret = -1;
  field->OnValueChanged.AddListener([&](const std::string&) { caret = field->CaretPosition(); });
  Typed("4");
  EXPECT_EQ(caret, 1) << "the caret moves before the event is called";
  // The return character in the typed text acts like the key: the field submits, then ends the
  // editing. Text typed later is ignored.
  Typed("2\r");
  EXPECT_EQ(told, (std::vector<std::string>{"text 4", "text 42", "submit 42", "end 42"}));
  EXPECT_FALSE(field->IsFocused());
  Typed("7");
  EXPECT_EQ(field->Text(), "42");
}

TEST_F(InputFieldTest, AHeldReturnOrEscapeDoesNotEndTheEditing) {
  for (KeyCode key : {KeyCode::Return, KeyCode::Escape}) {
    // A repeated key is not a new press. Otherwise a Return still held from an earlier action
    // would close the field at once.
    Repeat(key);
    runtime.Frame(0.01f);
    EXPECT_TRUE(field->IsFocused()) << NameOf(key);
  }
}

TEST_F(InputFieldTest, ArrowKeysUpAndDownLeaveASingleLineField) {
  const auto below = Make<Button>("below", {0, -100});
  // Reports whether the key moved the selection to the button below, then selects the field again,
  // so that every call starts from the same state.
  const auto isLeft = [&] {
    Pressed(KeyCode::DownArrow);
    const bool left = EventSystem::Current()->CurrentSelectedGameObject() == below->GetGameObject();
    field->Select();
    return left;
  };
  EXPECT_TRUE(isLeft());
  // With several lines, the key belongs to the caret and must not leave the field.
  field->LineType = InputLineType::MultiLineNewline;
  EXPECT_FALSE(isLeft());
  field->LineType = InputLineType::SingleLine;
  Press(KeyCode::LeftShift);
  EXPECT_FALSE(isLeft()) << "with Shift, the key selects text";
  Release(KeyCode::LeftShift);
  EXPECT_TRUE(isLeft());
}

TEST_F(InputFieldTest, ALongLineShowsItsEnd) {
  field->TextComponent = Make<Text>("line");
  field->TextComponent->GetRectTransform()->SetSizeDelta({100, 20});
  Typed("short");
  EXPECT_EQ(field->TextComponent->Alignment(), TextAnchor::UpperLeft) << "a short line keeps its alignment";
  // The line is now far wider than the 100 of its component. Aligning it to the right keeps the
  // end visible, where the caret is.
  Typed(std::string(200, 'x'));
  EXPECT_EQ(field->TextComponent->Alignment(), TextAnchor::MiddleRight);
  field->DeactivateInputField();
  EXPECT_EQ(field->TextComponent->Alignment(), TextAnchor::MiddleLeft) << "the editing has ended";
}

TEST_F(InputFieldTest, EscapeRestoresTheOldText) {
  field->SetText("old");
  told.clear();
  // The text that Escape restores is the one at the start of the editing. The fixture has already
  // started it, so the field is left and entered again to make "old" the starting text.
  field->DeactivateInputField();
  field->ActivateInputField();
  Typed("new");
  Pressed(KeyCode::Escape);
  EXPECT_EQ(field->Text(), "old");
  EXPECT_EQ(told.back(), "end old");
}

TEST_F(InputFieldTest, LosingTheSelectionEndsTheEditing) {
  Typed("a");
  // The editing ends within this call, without a frame.
  events->SetSelectedGameObject(nullptr);
  EXPECT_EQ(told.back(), "end a");
  EXPECT_FALSE(field->IsFocused());
}

TEST_F(InputFieldTest, EditsWholeCharactersAtItsCaret) {
  field->SetText("a😀b");
  field->MoveTextEnd(false);
  // Positions count UTF-16 units: one for each letter and two for the character between them,
  // which makes 4.
  EXPECT_EQ(field->CaretPosition(), 4);
  Pressed(KeyCode::LeftArrow);
  Pressed(KeyCode::LeftArrow);
  EXPECT_EQ(field->CaretPosition(), 1) << "the caret skips both units of the character";
  Typed("-");
  // The caret is after the dash, so this removes the whole character to its right, not one of its
  // two units.
  Pressed(KeyCode::Delete);
  EXPECT_EQ(field->Text(), "a-b");
  Pressed(KeyCode::Backspace);
  EXPECT_EQ(field->Text(), "ab");

  Press(KeyCode::LeftShift);
  Pressed(KeyCode::End);
  Release(KeyCode::LeftShift);
  EXPECT_EQ(field->SelectionAnchorPosition(), 1);
  EXPECT_EQ(field->SelectionFocusPosition(), 2);
  Clipboard::Text = "";
  Press(KeyCode::LeftControl);
  Pressed(KeyCode::X);
  Pressed(KeyCode::C);
  // One comparison covers both keys. A cut would give "b" + "a", and a copy would give "b" + "ab".
  // The field has no text component yet, and the same key does cut once it has one.
  EXPECT_EQ(*Clipboard::Text + field->Text(), "ab") << "a password is hidden, so it cannot be cut or copied";
  field->TextComponent = Make<Text>("line");
  Pressed(KeyCode::X);
  EXPECT_EQ(field->Text(), "a");
  Pressed(KeyCode::V);
  Pressed(KeyCode::V);
  EXPECT_EQ(field->Text(), "abb");
  EXPECT_EQ(*Clipboard::Text, "b");
}

TEST_F(InputFieldTest, TheMouseSetsTheCaretAndSelects) {
  field->TextComponent = GameObject::Create("line", [&](GameObject& line) {
                           line.GetTransform()->SetParent(field->GetTransform(), false);
                           // The line lies over the field and must let the pointer through, so
                           // that the field receives the clicks.
                           line.AddComponent<Text>()->RaycastTarget = false;
                           line.GetComponent<RectTransform>()->SetSizeDelta({90, 20});
                         })->GetComponent<Text>();
  field->SetText("one two");
  const auto placeOf = [&](int letter) {  // left edge of the letter on the screen
    const TextCharacter character = At(field->TextComponent->Characters(), letter);
    const Vector3 corner = field->TextComponent->GetTransform()->TransformPoint(character.CursorPosition);
    // The cursor position is the upper left corner of the letter. The point is moved slightly
    // inside, near enough to the left edge for the caret to go before the letter.
    return Vector2(corner.X + 1, corner.Y - 5);
  };
  const auto press = [&](int letter, bool isDown) {
    MovePointer(placeOf(letter).X, placeOf(letter).Y);
    isDown ? PressMouse(0) : ReleaseMouse(0);
    runtime.Frame(0.01f);
  };
  const auto selected = [&] { return std::pair(field->SelectionAnchorPosition(), field->SelectionFocusPosition()); };
  // A pause of one second separates the next press from the click in the fixture, which could
  // otherwise count as the first half of a double click. The same pause is needed before the drag
  // below.
  runtime.Frame(1);
  press(2, true);
  press(2, false);
  EXPECT_EQ(selected(), std::pair(2, 2));
  press(2, true);
  press(2, false);
  EXPECT_EQ(selected(), std::pair(0, 3)) << "a double click selects the word";
  runtime.Frame(1);
  press(1, true);
  // The pointer moves while the button is still down, so the press sets the anchor at 1 and the
  // release ends the selection at 5.
  press(5, false);
  EXPECT_EQ(selected(), std::pair(1, 5));
}

TEST_F(InputFieldTest, MovesByWordsAndUndoesChanges) {
  Typed("one two-three");
  // Control stays down for the rest of the test, so Backspace, Delete and the arrow work on whole
  // words. The hyphen ends a word, so only "three" is removed first.
  Press(KeyCode::LeftControl);
  Pressed(KeyCode::Backspace);
  EXPECT_EQ(field->Text(), "one two-");
  Pressed(KeyCode::LeftArrow);
  EXPECT_EQ(field->CaretPosition(), 4);
  Pressed(KeyCode::Delete);
  EXPECT_EQ(field->Text(), "one -");
  // The first two steps bring back the deleted words. The third one takes back typed text only as
  // far as the blank, so typing is undone in parts and not as a whole.
  for (std::string_view before : {"one two-", "one two-three", "one"}) {
    Pressed(KeyCode::Z);
    EXPECT_EQ(field->Text(), before);
  }
  Pressed(KeyCode::Y);
  EXPECT_EQ(field->Text(), "one two-three");
}

TEST_F(InputFieldTest, PastedLinesAreJoined) {
  Clipboard::Text = "a\r\nb\x01";
  Press(KeyCode::LeftControl);
  Pressed(KeyCode::V);
  // The two characters of the line break become a single blank, and the control character is
  // dropped.
  EXPECT_EQ(field->Text(), "a b");
}

TEST_F(InputFieldTest, ShowsUnfinishedTextOfAnInputMethod) {
  field->TextComponent = Make<Text>("line");
  Typed("ab");
  Pressed(KeyCode::LeftArrow);
  // The unfinished text appears at the caret, between the two letters, but is not part of the
  // field's text yet. Losing the selection discards it.
  TextEntry::Unfinished = "\u304b";
  runtime.Frame(0.01f);
  EXPECT_EQ(field->TextComponent->Content(), "a\u304bb");
  EXPECT_EQ(field->Text(), "ab");
  events->SetSelectedGameObject(nullptr);
  EXPECT_EQ(field->TextComponent->Content(), "ab");
  EXPECT_FALSE(TextEntry::IsOpen());
}

TEST_F(InputFieldTest, KeepsItsLimitAndShowsItsPlaceholder) {
  auto label = GameObject::Create("label")->AddComponent<Text>(),
       hint = GameObject::Create("hint")->AddComponent<Text>();
  field->TextComponent = label;
  field->SetPlaceholder(hint);
  EXPECT_TRUE(hint->Enabled());
  // The limit applies to typed text and to SetText alike, and 0 means no limit, as the fourth
  // character below shows.
  field->CharacterLimit = 3;
  Typed("abcd");
  EXPECT_EQ(label->Content(), "abc");
  EXPECT_FALSE(hint->Enabled());
  field->SetText("vwxyz");
  EXPECT_EQ(field->Text(), "vwx");
  field->LineType = InputLineType::MultiLineNewline;
  field->CharacterLimit = 0;
  // In a field with several lines, Return inserts a line break instead of submitting.
  Typed("\r");
  EXPECT_EQ(field->Text(), "vwx\n");
  EXPECT_TRUE(field->IsFocused());
}

namespace {

// Provides a view that is 100 high with a content of 300, so it can scroll by 200. The content
// hangs from the upper edge, so its Y position is 0 at the top and 200 at the bottom.
class ScrollRectTest : public WidgetsTest {
 protected:
  ScrollRectTest() {
    view = Make<ScrollRect>("view", {0, 0}, {200, 100});
    auto content = GameObject::Create("content");
    content->GetTransform()->SetParent(view->GetTransform(), false);
    view->Content = content->AddComponent<RectTransform>();
    view->Content->SetAnchorMin({0.5f, 1});
    view->Content->SetAnchorMax({0.5f, 1});
    view->Content->SetPivot({0.5f, 1});
    view->Content->SetSizeDelta({200, 300});
    view->Content->SetAnchoredPosition({0, 0});
    view->Horizontal = false;
    view->OnValueChanged.AddListener([this](Vector2 position) { told.push_back(position.Y); });
    runtime.Frame(0.01f);
    // Events from the setup are dropped, so that the tests see just their own.
    told.clear();
  }
  Ref<ScrollRect> view;
  std::vector<float> told;
};

}  // namespace

TEST_F(ScrollRectTest, ItsPositionIsZeroAtTheBottom) {
  EXPECT_EQ(view->VerticalNormalizedPosition(), 1);
  view->SetVerticalNormalizedPosition(0.25f);
  // The position counts from the bottom, so 0.25 means (1 - 0.25) * 200 = 150 from the top.
  EXPECT_EQ(view->Content->AnchoredPosition().Y, 150);
  EXPECT_TRUE(told.empty()) << "the change is reported in the canvas step";
  runtime.Frame(0.01f);
  EXPECT_EQ(told, std::vector<float>{0.25f});
  runtime.Frame(0.01f);
  EXPECT_EQ(told.size(), 1u);
  view->Content->SetSizeDelta({200, 80});
  EXPECT_EQ(view->VerticalNormalizedPosition(), 1) << "the content fits into the view";
}

TEST_F(ScrollRectTest, ScrollsWithTheWheelAndReturnsFromBeyondItsEnd) {
  view->ScrollSensitivity = 30;
  MoveTo(view);
  Scroll(-1);
  runtime.Frame(0.01f);
  EXPECT_EQ(view->Content->AnchoredPosition().Y, 30);
  // Two steps back are 60, but only 30 are left to the top. The content goes beyond its end and
  // then returns during the next two seconds.
  Scroll(2);
  runtime.Frame(0.01f);
  EXPECT_LT(view->Content->AnchoredPosition().Y, 0);
  runtime.Advance(2, 0.01f);
  EXPECT_NEAR(view->Content->AnchoredPosition().Y, 0, 0.01f);
}

TEST_F(ScrollRectTest, TheWheelScrollsAHorizontalListToTheRight) {
  // Exchanges the two settings, so the view now scrolls sideways only.
  std::swap(view->Horizontal, view->Vertical);
  view->Content->SetSizeDelta({600, 100});
  view->SetHorizontalNormalizedPosition(0);
  const float start = view->Content->AnchoredPosition().X;
  view->ScrollSensitivity = 30;
  MoveTo(view);
  // A turn of the ordinary wheel and a sideways one each move the content 30 to the left.
  for (const Vector2& turn : {Vector2(0, -1), Vector2(1, 0)}) {
    Scroll(turn);
    runtime.Frame(0.01f);
  }
  EXPECT_EQ(view->Content->AnchoredPosition().X, start - 60);
}

TEST_F(ScrollRectTest, FollowsADragAndKeepsMoving) {
  MovePointer(960, 500);
  PressMouse(0);
  runtime.Frame(0.01f);
  for (int y = 510; y <= 560; y += 10) {
    MovePointer(960, static_cast<float>(y));
    runtime.Frame(0.01f);
  }
  float released = view->Content->AnchoredPosition().Y;
  // The drag starts at 510, and the pointer ends at 560, so the content has moved by 50 and not by
  // 60.
  EXPECT_EQ(released, 50) << "the drag begins after the threshold of 10 pixels";
  ReleaseMouse(0);
  runtime.Advance(0.1f, 0.01f);
  EXPECT_GT(view->Content->AnchoredPosition().Y, released + 5);
  runtime.Advance(5, 0.01f);
  float rested = view->Content->AnchoredPosition().Y;
  runtime.Advance(0.1f, 0.01f);
  // The values must be exactly equal: the movement has to stop completely and not just become very
  // slow.
  EXPECT_EQ(view->Content->AnchoredPosition().Y, rested);
}

// Each case creates a control and provokes its callback, which destroys the canvas with everything
// on it while the control is still handling the event. The control must not touch its own state
// afterwards.
TEST_F(WidgetsTest, WidgetsCanBeDestroyedInTheirOwnCallback) {
  using Destroy = std::function<void()>;
  struct Case {
    std::string Name;
    std::function<void(const Destroy&)> Provoke;
  };
  const Case cases[] = {
      {"button",
       [&](const Destroy& destroy) {
         auto button = Make<Button>("button");
         button->OnClick.AddListener(destroy);
         runtime.Frame(0.5f);
         Click(button, 0, 2);
       }},
      {"toggle",
       [&](const Destroy& destroy) {
         auto group = canvas->GetGameObject()->AddComponent<ToggleGroup>();
         auto toggle = Make<Toggle>("toggle"), other = Make<Toggle>("other", {300, 0});
         other->SetIsOn(true);
         // Added after the toggle was switched on, so the setup itself does not call it. The
         // argument is copied, because it refers to a temporary object that ends with the call.
         other->OnValueChanged.AddListener([destroy](bool) { destroy(); });
         toggle->SetGroup(group);
         other->SetGroup(group);
         runtime.Frame(0.5f);
         // Clicking one toggle switches the other one off. The callback of the other one then
         // destroys the group and the clicked toggle in the middle of the click.
         Click(toggle);
       }},
      {"slider",
       [&](const Destroy& destroy) {
         auto slider = Make<Slider>("slider");
         slider->OnValueChanged.AddListener([destroy](float) { destroy(); });
         runtime.Frame(0.5f);
         Click(slider);
       }},
      {"field",
       [&](const Destroy& destroy) {
         auto field = Make<InputField>("field");
         field->OnValueChanged.AddListener([destroy](const std::string&) { destroy(); });
         field->Select();
         // The first character already destroys the field, and the rest of the input must be
         // dropped.
         Type("abc");
       }},
      {"view",
       [&](const Destroy& destroy) {
         auto view = Make<ScrollRect>("view");
         view->Content = Make<Image>("content", {0, 0}, {100, 500})->GetRectTransform();
         view->OnValueChanged.AddListener([destroy](Vector2) { destroy(); });
       }},
      {"size",
       [&](const Destroy& destroy) {
         auto image = Make<Image>("image");
         image->DirtyVertices.AddListener(destroy);
         // The callback runs inside this call, so the image is gone before the setter returns.
         image->GetRectTransform()->SetSizeDelta({1, 1});
       }},
      {"selection",
       [&](const Destroy& destroy) {
         auto witness = Make<SelectionWitness>("witness");
         witness->OnLeft = destroy;
         events->SetSelectedGameObject(witness->GetGameObject());
         auto slider = Make<Slider>("slider", {300, 0});
         runtime.Frame(0.5f);
         // The click takes the selection away from the witness, whose callback destroys the slider
         // that is being clicked.
         Click(slider);
       }},
  };
  for (const Case& c : cases) {
    bool isGone = false;
    c.Provoke([this, &isGone] {
      isGone = true;
      // The callback can come more than once, for example with two clicks, and the canvas is gone
      // after the first.
      if (canvas) Object::DestroyImmediate(canvas->GetGameObject());
    });
    runtime.Advance(0.05f, 0.01f);
    EXPECT_TRUE(isGone) << c.Name;
    EXPECT_FALSE(canvas) << c.Name;
    // The next case needs a new canvas. The event system is not below the canvas, so it survives
    // and is used again.
    canvas = GameObject::Create("canvas")->AddComponent<Canvas>();
    canvas->GetGameObject()->AddComponent<GraphicRaycaster>();
  }
}
