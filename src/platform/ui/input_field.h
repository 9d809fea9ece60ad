#pragma once

#include "platform/core/color.h"
#include "platform/core/engine_event.h"
#include "platform/ui/selectable.h"

namespace platform {

class Graphic;
class Text;
enum class KeyCode;

enum class InputLineType { SingleLine, MultiLineSubmit, MultiLineNewline };  // effect of the Return key

/// Lets the player type a text.
///
/// Positions count UTF-16 units. When the player types, the caret moves first, then the text changes, then the event is
/// called. Return submits a single line and ends the editing. Losing the selection also ends the editing. Escape
/// restores the old text.
class InputField : public Selectable, public IPointerClickHandler, public IDragHandler, public IUpdateSelectedHandler {
  std::string text;
  Ref<Graphic> placeholder;

 public:
  int CharacterLimit = 0;  // 0: no limit
  InputLineType LineType = InputLineType::SingleLine;
  Ref<platform::Text> TextComponent;  // shows the text
  Color CaretColor{0.196f, 0.196f, 0.196f, 1};
  bool CustomCaretColor = false;
  Color SelectionColor{0.659f, 0.808f, 1, 0.753f};
  int CaretWidth = 1;
  float CaretBlinkRate = 0.85f;
  EngineEvent<const std::string&> OnValueChanged, OnEndEdit, OnSubmit;
  FIELDS(Selectable, text, placeholder, CharacterLimit, LineType, TextComponent, CaretColor, CustomCaretColor,
         SelectionColor, CaretWidth, CaretBlinkRate, OnValueChanged, OnEndEdit, OnSubmit)

  const std::string& Text() const { return text; }
  void SetText(std::string_view value);  // cuts the text to the limit
  Ref<Graphic> Placeholder() const { return placeholder; }
  void SetPlaceholder(const Ref<Graphic>& value);  // visible while there is no text
  void Show();  // fits the visible line to the field; needed after `TextComponent` was resized

  bool IsFocused() const { return isFocused; }
  /// Whether a key has ended the editing of a field in this frame. Other code must then ignore this key.
  static bool WasLeftByKey();
  static Ref<InputField> LeftUntouched();  // field that Escape has left in this frame with its text unchanged, or null
  void ActivateInputField();               // selects the field and its whole text
  void DeactivateInputField();
  void MoveTextEnd(bool shift);  // `shift` also selects the text up to the end

  int CaretPosition() const { return focus; }
  void SetCaretPosition(int value);  // clears the text selection; limited to the text
  int SelectionAnchorPosition() const { return anchor; }
  void SetSelectionAnchorPosition(int value);
  int SelectionFocusPosition() const { return focus; }
  void SetSelectionFocusPosition(int value);

  /// Text that an input method is composing, shown at the caret.
  const std::string& Unfinished() const { return unfinished; }

  void Select() override;
  void OnPointerDown(PointerEventData* data) override;  // places the caret if the field is already selected
  void OnDrag(PointerEventData* data) override;         // selects text
  void OnPointerClick(PointerEventData* data) override;
  void OnUpdateSelected(BaseEventData* data) override;
  void OnSelect(BaseEventData* data) override;
  void OnDeselect(BaseEventData* data) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Press(KeyCode key);
  void Command(KeyCode letter);  // shortcut with the control key
  void Paste(std::string_view pasted);
  void Remember();
  void Undo(int direction);
  void Type(const std::string& character);
  void Replace(int start, int count, std::string_view with);
  void MoveCaret(int to, bool selects);
  int Within(int position) const;
  int Step(int from, int direction) const;
  int StepOverWord(int from, int direction) const;
  bool IsInWord(int position) const;
  int PositionAt(const PointerEventData& data, const Vector2& pointer) const;
  bool Repeats(KeyCode key) const;
  bool IsLeftByArrow() const;
  static bool IsCommandHeld();
  static bool IsShiftHeld();

  int anchor = 0, focus = 0;
  bool isFocused = false;
  std::string textBefore;  // restored by Escape
  std::string unfinished;
  struct Version {
    std::string Text;
    int Caret;
  };
  std::vector<Version> versions;  // earlier texts, for undo
  int typedUpTo = -1;             // caret after the last typed letter; typing elsewhere begins a new step for undo
  bool isSameWord = false;
  std::size_t version = 0;  // index of the visible text in `versions`, or its size if the text was not added yet
};

/// Input field for a MeshText.
class MeshInputField : public InputField {
 public:
  FIELDS(InputField)
};

}  // namespace platform
