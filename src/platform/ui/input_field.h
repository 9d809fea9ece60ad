#pragma once

#include "platform/core/color.h"
#include "platform/core/engine_event.h"
#include "platform/ui/selectable.h"

namespace platform {

class Graphic;
class Text;
enum class KeyCode;

enum class InputLineType { SingleLine, MultiLineSubmit, MultiLineNewline };  // what Return does

/// A text that the person types.
///
/// Positions count UTF-16 units. Typing moves the caret, then changes the text, then notifies. Return submits and ends
/// the editing of a single line; losing the selection ends it; Escape brings the old text back.
class InputField : public Selectable, public IPointerClickHandler, public IDragHandler, public IUpdateSelectedHandler {
  std::string text;
  Ref<Graphic> placeholder;

 public:
  int CharacterLimit = 0;  // 0: none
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
  void SetText(std::string_view value);  // cuts it to the limit
  Ref<Graphic> Placeholder() const { return placeholder; }
  void SetPlaceholder(const Ref<Graphic>& value);  // shown while there is no text
  void Show();  // fits the shown line to the field; needed after the size of `TextComponent` has changed

  bool IsFocused() const { return isFocused; }
  static bool WasLeftByKey();              // any field, in this frame: the key means nothing else
  static Ref<InputField> LeftUntouched();  // by Escape, in this frame: the key had nothing to take back
  void ActivateInputField();               // selects it, and all of its text
  void DeactivateInputField();
  void MoveTextEnd(bool shift);  // shift: selects up to there

  int CaretPosition() const { return focus; }
  void SetCaretPosition(int value);  // ends the selection of text; these clamp
  int SelectionAnchorPosition() const { return anchor; }
  void SetSelectionAnchorPosition(int value);
  int SelectionFocusPosition() const { return focus; }
  void SetSelectionFocusPosition(int value);

  const std::string& Unfinished() const { return unfinished; }  // shown at the caret while an input method works on it

  void Select() override;
  void OnPointerDown(PointerEventData* data) override;  // a second one places the caret
  void OnDrag(PointerEventData* data) override;         // selects
  void OnPointerClick(PointerEventData* data) override;
  void OnUpdateSelected(BaseEventData* data) override;
  void OnSelect(BaseEventData* data) override;
  void OnDeselect(BaseEventData* data) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Press(KeyCode key);
  void Command(KeyCode letter);  // with the control key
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
  std::string textBefore;  // what Escape brings back
  std::string unfinished;
  struct Version {
    std::string Text;
    int Caret;
  };
  std::vector<Version> versions;  // of the text while it is written
  int typedUpTo = -1;             // a word is taken back at once
  bool isSameWord = false;
  std::size_t version = 0;  // which of them is shown; their number: one that is not among them yet
};

/// The input field of the mesh text kit.
class MeshInputField : public InputField {
 public:
  FIELDS(InputField)
};

}  // namespace platform
