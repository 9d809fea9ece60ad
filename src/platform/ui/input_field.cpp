#include "platform/ui/input_field.h"

#include "platform/core/per_run.h"
#include "platform/core/text.h"
#include "platform/core/time.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/ui/event_system.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace platform {

static PerRun<int> frameOfLeaving(-1);  // in which a key ended the editing

/// While somebody writes more than there is room for, the line shows its end.
static void ShowLine(Text& line, bool isFocused) {
  const bool isCut = isFocused && line.PreferredWidth() > line.GetRectTransform()->Rect().Width;
  line.SetLineBreaks(false);
  if (isCut) line.SetAlignment(TextAnchor::MiddleRight);
  if (!isCut && line.Alignment() == TextAnchor::MiddleRight) line.SetAlignment(TextAnchor::MiddleLeft);
}

void InputField::OnEnable() {
  Selectable::OnEnable();
  Show();
}

void InputField::OnDisable() {
  DeactivateInputField();
  Selectable::OnDisable();
}

void InputField::SetPlaceholder(const Ref<Graphic>& value) {
  placeholder = value;
  Show();
}

void InputField::Show() {
  if (TextComponent) {
    if (TextComponent->Content() != text) TextComponent->SetContent(text);
    TextComponent->SetBreaksWords(true);
    LineType == InputLineType::SingleLine ? ShowLine(*TextComponent, isFocused) : TextComponent->SetLineBreaks(true);
  }
  if (placeholder) placeholder->SetEnabled(text.empty());
}

void InputField::SetText(std::string_view value) {
  std::string next(value);
  if (CharacterLimit > 0 && TextLength(next) > CharacterLimit) next = TextCut(next, 0, CharacterLimit);
  if (next == text) return;
  text = std::move(next);
  anchor = Within(anchor);
  focus = Within(focus);
  Show();
  OnValueChanged.Invoke(std::string(text));
}

int InputField::Within(int position) const { return std::max(0, std::min(position, TextLength(text))); }
void InputField::SetCaretPosition(int value) { anchor = focus = Within(value); }
void InputField::SetSelectionAnchorPosition(int value) { anchor = Within(value); }
void InputField::SetSelectionFocusPosition(int value) { focus = Within(value); }

void InputField::MoveCaret(int to, bool selects) {
  focus = Within(to);
  if (!selects) anchor = focus;
}

void InputField::MoveTextEnd(bool shift) { MoveCaret(TextLength(text), shift); }

bool InputField::WasLeftByKey() { return *frameOfLeaving == Time::FrameCount(); }

void InputField::Select() { ActivateInputField(); }

void InputField::ActivateInputField() {
  if (isFocused || !IsActive() || !IsInteractable()) return;
  Ref<EventSystem> system = EventSystem::Current();
  if (system && system->CurrentSelectedGameObject() != GetGameObject()) {
    return system->SetSelectedGameObject(GetGameObject());  // comes back through OnSelect
  }
  isFocused = true;
  textBefore = text;
  anchor = 0;
  focus = TextLength(text);
  Show();
}

void InputField::DeactivateInputField() {
  if (!std::exchange(isFocused, false)) return;
  Show();
  OnEndEdit.Invoke(std::string(text));
}

void InputField::OnSelect(BaseEventData* data) { ActivateInputField(); }
void InputField::OnDeselect(BaseEventData* data) { DeactivateInputField(); }

void InputField::OnPointerClick(PointerEventData* data) {
  if (!data || data->Button == PointerButton::Left) ActivateInputField();
}

void InputField::OnUpdateSelected(BaseEventData* data) {
  if (!isFocused) return;
  for (const InputEvent& event : std::vector(Input::Events())) {
    if (!isFocused) break;
    if (event.What == InputEvent::Kind::KeyDown || event.What == InputEvent::Kind::KeyRepeat) Press(event.Key);
    if (event.What == InputEvent::Kind::Text && !IsCommandHeld()) Type(event.Text);
  }
  if (data) data->Used = true;
}

bool InputField::IsCommandHeld() { return Input::GetKey(KeyCode::LeftControl) || Input::GetKey(KeyCode::RightControl); }

void InputField::Type(const std::string& character) {
  bool isControl = character.size() == 1 && (static_cast<unsigned char>(character[0]) < ' ' || character[0] == 127);
  if (!isControl) Replace(std::min(anchor, focus), std::abs(focus - anchor), character);
}

void InputField::Press(KeyCode key) {
  bool selects = Input::GetKey(KeyCode::LeftShift) || Input::GetKey(KeyCode::RightShift);
  int start = std::min(anchor, focus), count = std::abs(focus - anchor);
  switch (key) {
    case KeyCode::Backspace:
      if (count > 0) return Replace(start, count, {});
      return Replace(Step(focus, -1), focus - Step(focus, -1), {});
    case KeyCode::Delete:
      if (count > 0) return Replace(start, count, {});
      return Replace(focus, Step(focus, 1) - focus, {});
    case KeyCode::LeftArrow:
      return MoveCaret(count > 0 && !selects ? start : Step(focus, -1), selects);
    case KeyCode::RightArrow:
      return MoveCaret(count > 0 && !selects ? start + count : Step(focus, 1), selects);
    case KeyCode::Home:
    case KeyCode::UpArrow:
      return MoveCaret(0, selects);
    case KeyCode::End:
    case KeyCode::DownArrow:
      return MoveTextEnd(selects);
    case KeyCode::Escape:
      frameOfLeaving = Time::FrameCount();
      SetText(textBefore);
      return DeactivateInputField();
    case KeyCode::Return:
    case KeyCode::KeypadEnter:
      if (LineType == InputLineType::MultiLineNewline) return Replace(start, count, "\n");
      frameOfLeaving = Time::FrameCount();
      OnSubmit.Invoke(std::string(text));
      return DeactivateInputField();
    default:
      if (IsCommandHeld()) Command(key);
  }
}

void InputField::Command(KeyCode key) {
  int start = std::min(anchor, focus), count = std::abs(focus - anchor);
  if (key == KeyCode::A) {
    anchor = 0;
    focus = TextLength(text);
  } else if (key == KeyCode::C || key == KeyCode::X) {
    Clipboard::Text = TextCut(text, start, count);
    if (key == KeyCode::X) Replace(start, count, {});
  } else if (key == KeyCode::V) {
    Replace(start, count, *Clipboard::Text);
  }
}

/// The place of the next character in a direction: some take two units.
int InputField::Step(int from, int direction) const {
  int to = Within(from + direction);
  return to != from && TextLength(TextCut(text, 0, to)) != to ? Within(to + direction) : to;
}

void InputField::Replace(int start, int count, std::string_view with) {
  std::string typed(with);
  int room = CharacterLimit - (TextLength(text) - count);
  if (CharacterLimit > 0 && TextLength(typed) > room) typed = TextCut(typed, 0, std::max(0, room));
  if (count == 0 && typed.empty()) return;
  std::string next = TextCut(text, 0, start) + typed + TextCut(text, start + count);
  anchor = focus = start + TextLength(typed);
  bool isChanged = text != next;
  text = std::move(next);
  Show();
  if (isChanged) OnValueChanged.Invoke(std::string(text));
}

}  // namespace platform
