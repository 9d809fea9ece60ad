/*
 * Edits a text by keys, pointer, clipboard and text entry. While the field is focused,
 * OnUpdateSelected hands the input events of the frame to Press, Command and Type, whose edits go
 * through Replace. Replace applies the limit, saves a version for undo, moves the caret, shows the
 * text and reports the change. The selection lies between `anchor` and `focus`, which are equal
 * when nothing is selected. Undo moves `version` through `versions`; when it equals their number,
 * the text is newer than the saved ones.
 */
#include "platform/ui/input_field.h"

#include <cctype>
#include <limits>

#include "platform/core/per_run.h"
#include "platform/core/text.h"
#include "platform/core/time.h"
#include "platform/machine/cursor.h"
#include "platform/machine/input.h"
#include "platform/machine/text_entry.h"
#include "platform/ui/event_system.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text.h"

namespace platform {

static PerRun<int> frameOfLeaving(-1);     // frame in which a key has ended the editing
static PerRun<Ref<InputField>> untouched;  // field whose text was unchanged when Escape ended the editing, or null

/// Shows the end of a line that is too long, as long as the player types.
static void ShowLine(Text& line, bool isFocused) {
  // Only a focused line is aligned to its end; when it fits again or loses the focus, it goes back
  // to the left.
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
  // Comes first so that a field disabled during editing still ends its text entry and invokes
  // OnEndEdit.
  DeactivateInputField();
  Selectable::OnDisable();
}

void InputField::SetPlaceholder(const Ref<Graphic>& value) {
  placeholder = value;
  Show();
}

void InputField::Show() {
  if (TextComponent) {
    // The unfinished text is put in at the caret for display only: "abcd" with the caret at 2 and
    // an unfinished "x" shows "abxcd", while `text` stays "abcd".
    const std::string shown = unfinished.empty() ? text : TextCut(text, 0, focus) + unfinished + TextCut(text, focus);
    if (TextComponent->Content() != shown) TextComponent->SetContent(shown);
    TextComponent->SetBreaksWords(true);
    LineType == InputLineType::SingleLine ? ShowLine(*TextComponent, isFocused) : TextComponent->SetLineBreaks(true);
  }
  if (placeholder) placeholder->SetEnabled(text.empty() && unfinished.empty());
}

void InputField::SetText(std::string_view value) {
  std::string next(value);
  // A limit of 0 or less means no limit.
  if (CharacterLimit > 0 && TextLength(next) > CharacterLimit) next = TextCut(next, 0, CharacterLimit);
  // Also ends the recursion when a listener of OnValueChanged sets the same text again.
  if (next == text) return;
  text = std::move(next);
  // The new text can be shorter, so both ends are moved back into it before Show cuts the text at
  // `focus`.
  anchor = Within(anchor);
  focus = Within(focus);
  Show();
  // Invoked last and with a copy, because a listener can set the text again while it still reads
  // the value.
  OnValueChanged.Invoke(std::string(text));
}

int InputField::Within(int position) const { return std::max(0, std::min(position, TextLength(text))); }
void InputField::SetCaretPosition(int value) { anchor = focus = Within(value); }
void InputField::SetSelectionAnchorPosition(int value) { anchor = Within(value); }
void InputField::SetSelectionFocusPosition(int value) { focus = Within(value); }

// When `selects` is true, the anchor stays and the selection grows or shrinks; otherwise it
// collapses to the caret.
void InputField::MoveCaret(int to, bool selects) {
  focus = Within(to);
  if (!selects) anchor = focus;
}

void InputField::MoveTextEnd(bool shift) { MoveCaret(TextLength(text), shift); }

// Needs no reset, because the answer turns false as soon as the frame count moves on.
bool InputField::WasLeftByKey() { return *frameOfLeaving == Time::FrameCount(); }
Ref<InputField> InputField::LeftUntouched() { return WasLeftByKey() ? *untouched : nullptr; }

void InputField::Select() { ActivateInputField(); }

void InputField::ActivateInputField() {
  if (isFocused || !IsActive() || !IsInteractable()) return;
  Ref<EventSystem> system = EventSystem::Current();
  if (system && system->CurrentSelectedGameObject() != GetGameObject()) {
    return system->SetSelectedGameObject(GetGameObject());  // OnSelect then calls this function again
  }
  isFocused = true;
  // Kept for Escape, which restores it. The lines below select the whole text and start with an
  // empty undo history; -1 equals no caret position, so the first typed character saves a version.
  textBefore = text;
  anchor = 0;
  focus = TextLength(text);
  typedUpTo = -1;
  versions.clear();
  version = 0;
  TextEntry::Begin(this);
  Show();
}

void InputField::DeactivateInputField() {
  // The flag is cleared before anything else, so a nested call, for example from a listener of
  // OnEndEdit, returns at once and the end is reported once.
  if (!std::exchange(isFocused, false)) return;
  TextEntry::End(this);
  unfinished.clear();
  versions.clear();
  version = 0;
  Show();
  OnEndEdit.Invoke(std::string(text));
}

void InputField::OnSelect(BaseEventData* data) { ActivateInputField(); }
void InputField::OnDeselect(BaseEventData* data) { DeactivateInputField(); }

void InputField::OnPointerClick(PointerEventData* data) {
  if (!data || data->Button == PointerButton::Left) ActivateInputField();
}

/// Places the caret. The first press selects the whole text, so that the player can replace it at once.
void InputField::OnPointerDown(PointerEventData* data) {
  // Must be read before the base call. If that call gives the field the focus, this press has to
  // leave the whole text selected.
  const bool wasFocused = isFocused;
  Selectable::OnPointerDown(data);
  if (!wasFocused || !isFocused || !data || data->Button != PointerButton::Left) return;
  const int place = PositionAt(*data, data->Position);
  MoveCaret(place, IsShiftHeld());
  if (data->ClickCount < 2) return;
  // A third click selects everything, in the same way as Ctrl+A.
  if (data->ClickCount > 2) return Command(KeyCode::A);
  // A double click selects the word around the place. Just behind a word the anchor starts one
  // character to the left: in "one two", a double click at 3 starts at 2 and selects "one".
  anchor = IsInWord(place) || place == 0 ? place : Step(place, -1);
  while (anchor > 0 && IsInWord(Step(anchor, -1))) anchor = Step(anchor, -1);
  while (IsInWord(focus)) focus = Step(focus, 1);
}

void InputField::OnDrag(PointerEventData* data) {
  if (!isFocused || !data || data->Button != PointerButton::Left) return;
  // Both ends are computed anew from the pointer, so the selection does not depend on what was
  // selected before.
  anchor = PositionAt(*data, data->PressPosition);
  focus = PositionAt(*data, data->Position);
}

/// Returns the position between two characters that is nearest to the pointer.
int InputField::PositionAt(const PointerEventData& data, const Vector2& pointer) const {
  Vector2 place;
  const Ref<RectTransform> area = TextComponent ? TextComponent->GetRectTransform() : nullptr;
  // Without a text, or when the pointer does not meet its plane, the caret stays where it is.
  if (!area || !RectTransformUtility::ScreenPointToLocalPointInRectangle(area, pointer, data.PressEventCamera(), place))
    return focus;
  // Character positions are in pixels of the text, and the scale converts them to the units of the
  // rectangle.
  const float scale = 1 / TextComponent->PixelsPerUnit(), height = TextLayout::LineHeight(TextComponent->FontSize());
  int position = 0, nearest = 0;
  float top = std::numeric_limits<float>::max();  // top of the line that has the nearest position
  for (const TextCharacter& character : TextComponent->Characters()) {
    const Vector2 corner = character.CursorPosition * scale;
    // Positions count UTF-16 units, so a character above 0xFFFF takes two.
    const int next = position + (character.Code > 0xFFFF ? 2 : 1);
    // Y grows upwards, so the lines whose top is at or above the pointer qualify and the last of
    // them wins. The first line qualifies even when the pointer is above it.
    const bool isLineOfPointer = corner.Y >= place.Y || top == std::numeric_limits<float>::max();
    // A character starts a new line only when it lies more than half a line lower.
    if (isLineOfPointer && corner.Y < top - height / 2) {
      top = corner.Y;
      nearest = position;
    }
    // Past the middle of a character, the position behind it is nearer. A line break is never
    // passed, so a click to the right of a line stays on that line.
    if (corner.Y == top && character.Code != U'\n' && place.X > corner.X + character.Width * scale / 2) nearest = next;
    position = next;
  }
  // The characters shown can include the unfinished text, which is not part of `text`, so the
  // result is limited.
  return Within(nearest);
}

void InputField::OnUpdateSelected(BaseEventData* data) {
  if (!isFocused) return;
  if (const std::string& now = *TextEntry::Unfinished; now != unfinished) {
    // Unfinished text replaces the selection just as typed text does, so the selection is removed
    // as soon as it appears.
    if (anchor != focus) Replace(std::min(anchor, focus), std::abs(focus - anchor), {});
    unfinished = now;
    Show();
  }
  // Loops over a copy, because the edits call listeners that can run any code.
  for (const InputEvent& event : std::vector(Input::Events())) {
    // After Escape or Return has ended the editing, the remaining events must not change the text.
    if (!isFocused) break;
    if (event.What == InputEvent::Kind::KeyDown || (event.What == InputEvent::Kind::KeyRepeat && Repeats(event.Key))) {
      // Only keys between Space and Delete are commands. Others, such as the arrows and Backspace,
      // go to Press even with Ctrl held, where they work on whole words.
      const bool hasSign = event.Key > KeyCode::Space && event.Key < KeyCode::Delete;
      hasSign&& IsCommandHeld() ? Command(event.Letter) : Press(event.Key);
    }
    if (event.What == InputEvent::Kind::Text && !IsCommandHeld()) Type(event.Text);
  }
  // Comes after the loop: when a key has just ended the editing, IsLeftByArrow is false and the
  // event still counts as used.
  if (data) data->Used = !IsLeftByArrow();
}

/// Whether a held key counts again. Escape and Return do not, because a key that has opened the field must not close
/// it.
bool InputField::Repeats(KeyCode key) const {
  const bool isReturn = key == KeyCode::Return || key == KeyCode::KeypadEnter;
  return key != KeyCode::Escape && (!isReturn || LineType == InputLineType::MultiLineNewline);
}

/// Whether an arrow key leaves the field. In a single line, up and down move the selection to another control.
bool InputField::IsLeftByArrow() const {
  const bool isVertical = Input::GetKey(KeyCode::UpArrow) || Input::GetKey(KeyCode::DownArrow);
  // With Shift the arrows select, and with unfinished text the field keeps them too.
  return isFocused && isVertical && LineType == InputLineType::SingleLine && !IsShiftHeld() && unfinished.empty();
}

bool InputField::IsCommandHeld() { return Input::GetKey(KeyCode::LeftControl) || Input::GetKey(KeyCode::RightControl); }

void InputField::Type(const std::string& character) {
  // Control characters are ignored here, because Press handles keys such as Backspace and Return.
  bool isControl = character.size() == 1 && (static_cast<unsigned char>(character[0]) < ' ' || character[0] == 127);
  if (isControl) return;
  // Characters typed in a row share one undo step, and a space starts the next: after "hi yo", the
  // first undo leaves "hi" and the second leaves nothing.
  isSameWord = typedUpTo == focus && anchor == focus && character != " ";
  Replace(std::min(anchor, focus), std::abs(focus - anchor), character);
  // Reset at once, so that deletions and pastes, which also use Replace, save their own version.
  isSameWord = false;
  typedUpTo = focus;
}

bool InputField::IsShiftHeld() { return Input::GetKey(KeyCode::LeftShift) || Input::GetKey(KeyCode::RightShift); }

void InputField::Press(KeyCode key) {
  const bool selects = IsShiftHeld();
  const auto step = [this](int direction) {
    return IsCommandHeld() ? StepOverWord(focus, direction) : Step(focus, direction);
  };
  int start = std::min(anchor, focus), count = std::abs(focus - anchor);
  switch (key) {
    case KeyCode::Backspace:
      if (count > 0) return Replace(start, count, {});
      // At the start of the text both values are 0, and Replace then does nothing.
      return Replace(step(-1), focus - step(-1), {});
    case KeyCode::Delete:
      if (count > 0) return Replace(start, count, {});
      return Replace(focus, step(1) - focus, {});
    case KeyCode::LeftArrow:
      // Without Shift, an arrow key only collapses a selection to its left or right end and does
      // not step further.
      return MoveCaret(count > 0 && !selects ? start : step(-1), selects);
    case KeyCode::RightArrow:
      return MoveCaret(count > 0 && !selects ? start + count : step(1), selects);
    case KeyCode::Home:
    case KeyCode::UpArrow:
      return MoveCaret(0, selects);
    case KeyCode::End:
    case KeyCode::DownArrow:
      return MoveTextEnd(selects);
    case KeyCode::Escape:
      frameOfLeaving = Time::FrameCount();
      // Must be compared before SetText restores the old text, after which the two would match.
      untouched = text == textBefore ? this : nullptr;
      SetText(textBefore);
      return DeactivateInputField();
    case KeyCode::Return:
    case KeyCode::KeypadEnter:
      if (LineType == InputLineType::MultiLineNewline) return Replace(start, count, "\n");
      // Noted before OnSubmit, so that its listeners already see that a key has left the field.
      // OnEndEdit follows when the field is deactivated.
      frameOfLeaving = Time::FrameCount();
      untouched = nullptr;
      OnSubmit.Invoke(std::string(text));
      return DeactivateInputField();
    default:
      break;
  }
}

void InputField::Command(KeyCode letter) {
  int start = std::min(anchor, focus), count = std::abs(focus - anchor);
  if (letter == KeyCode::A) {
    anchor = 0;
    focus = TextLength(text);
  } else if (letter == KeyCode::C || letter == KeyCode::X) {
    if (!TextComponent) return;  // a hidden text, such as a password, must not be copied
    if (count > 0) Clipboard::Text = TextCut(text, start, count);
    // Without a selection the count is 0, and Replace returns without a change.
    if (letter == KeyCode::X) Replace(start, count, {});
  } else if (letter == KeyCode::V) {
    Paste(*Clipboard::Text);
  } else if (letter == KeyCode::Z || letter == KeyCode::Y) {
    // Ctrl+Y and Ctrl+Shift+Z go forward, and Ctrl+Z goes back.
    Undo(letter == KeyCode::Y || IsShiftHeld() ? 1 : -1);
  }
}

/// Inserts a copied text. Limits its length and its line breaks, because it can come from any program.
void InputField::Paste(std::string_view pasted) {
  constexpr int longest = 10'000;
  std::string line;
  // Counts the characters read and not those kept, so the work stays bounded even when most are
  // dropped.
  for (int count = 0; !pasted.empty() && count < longest; ++count) {
    const char32_t character = NextCharacter(pasted);
    const bool isLineBreak = character == U'\n';
    if (isLineBreak && LineType == InputLineType::MultiLineNewline) {
      line += '\n';
    } else if (isLineBreak || character == U'\t') {
      // Other control characters are dropped, also the carriage return, so a line break written as
      // "\r\n" gives one break or one space.
      line += ' ';
    } else if (character >= U' ' && character != 127) {
      line += platform::ToText(character);
    }
  }
  Replace(std::min(anchor, focus), std::abs(focus - anchor), line);
}

// Saves the text as it is before an edit, so it must be called before `text` or `focus` changes.
void InputField::Remember() {
  constexpr std::size_t most = 200;
  // An edit after an undo drops the versions from the shown one onwards, which ends the chance to
  // redo them.
  versions.resize(std::min(version, versions.size()));
  // Drops the oldest version when the list is full.
  if (versions.size() == most) versions.erase(versions.begin());
  if (versions.empty() || versions.back().Text != text) versions.push_back({text, focus});
  version = versions.size();
}

void InputField::Undo(int direction) {
  if (version == versions.size()) {  // keep the current text, so that the player can restore it
    if (direction > 0) return;
    Remember();
    // Remember has left the current text as the last version, so the index of that text is one
    // less than the size.
    version = versions.size() - 1;
  }
  // Going back from 0 wraps around to the largest value, so the one test below covers both ends of
  // the list.
  const std::size_t next = version + static_cast<std::size_t>(direction);
  if (next >= versions.size()) return;
  version = next;
  // A copy is needed, because SetText calls listeners, and one that deactivates the field clears
  // the list.
  const Version shown = versions[next];
  SetText(shown.Text);
  SetCaretPosition(shown.Caret);
  // Typing after an undo must start a new version, even at the same caret position.
  typedUpTo = -1;
}

/// Returns the position of the next character in a direction. Some characters take two units.
int InputField::Step(int from, int direction) const {
  int to = Within(from + direction);
  // When `to` falls inside a character of two units, the text cut there does not have the length
  // `to`, and one more unit gets past the character.
  return to != from && TextLength(TextCut(text, 0, to)) != to ? Within(to + direction) : to;
}

// At the end of the text the character is empty and the answer is false, which stops the loops
// that look for the end of a word. Bytes above 127 count as letters, so words in other scripts
// stay whole.
bool InputField::IsInWord(int position) const {
  const std::string character = TextCut(text, position, Step(position, 1) - position);
  return !character.empty() && (static_cast<unsigned char>(character[0]) > 127 ||
                                std::isalnum(static_cast<unsigned char>(character[0])) || character[0] == '_');
}

// Skips what lies between words and then one word: in "one two", going back from 7 gives 4, and
// from there 0.
int InputField::StepOverWord(int from, int direction) const {
  const int end = direction < 0 ? 0 : TextLength(text);
  // Going back, the character before the position decides; going forward, the one behind it.
  const auto isWordNext = [&](int at) { return IsInWord(direction < 0 ? Step(at, -1) : at); };
  while (from != end && !isWordNext(from)) from = Step(from, direction);
  while (from != end && isWordNext(from)) from = Step(from, direction);
  return from;
}

void InputField::Replace(int start, int count, std::string_view with) {
  std::string typed(with);
  // The replaced part makes room: with a limit of 10, a text of 8 and 3 selected, 5 units fit. The
  // room is negative when the text is already too long, and then nothing is inserted.
  int room = CharacterLimit - (TextLength(text) - count);
  if (CharacterLimit > 0 && TextLength(typed) > room) typed = TextCut(typed, 0, std::max(0, room));
  // Returns before Remember, so that an edit without effect adds no undo step.
  if (count == 0 && typed.empty()) return;
  std::string next = TextCut(text, 0, start) + typed + TextCut(text, start + count);
  if (!isSameWord) Remember();
  // The caret goes behind the inserted text, counted after the limit has cut it.
  anchor = focus = start + TextLength(typed);
  // Replacing a selection with the same text moves the caret but reports no change.
  bool isChanged = text != next;
  text = std::move(next);
  Show();
  if (isChanged) OnValueChanged.Invoke(std::string(text));
}

}  // namespace platform
