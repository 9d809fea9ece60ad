#include "ui/text_input/input_text_transformer.h"

#include "platform/core/text.h"

namespace game {

void InputTextTransformer::Awake() {
  field = GetComponent<InputField>();
  field->OnValueChanged.AddListener(this, &InputTextTransformer::OnValueChanged);
}

void InputTextTransformer::OnValueChanged(const std::string& text) {
  if (applying) return;  // ignores its own changes
  applying = true;
  ScopeExit done([this] { applying = false; });
  const std::string prepared = Prepare(text);
  // Keeps the caret behind the same characters, even if characters before the caret are added or removed.
  const int before = TextLength(Prepare(TextCut(text, 0, field->CaretPosition())));
  std::string mapped;
  int index = 0, caret = 0;
  for (std::string_view rest = prepared; !rest.empty();) {
    char32_t character = NextCharacter(rest);
    mapped += MapChar(character, index);
    index += character > 0xFFFF ? 2 : 1;
    if (index <= before) caret = TextLength(mapped);
  }
  field->SetText(mapped);
  field->SetCaretPosition(caret);
}

}  // namespace game
