#include "ui/text_input/input_text_transformer.h"

#include "platform/core/text.h"

namespace game {

void InputTextTransformer::Awake() {
  field = GetComponent<InputField>();
  field->OnValueChanged.AddListener(this, &InputTextTransformer::OnValueChanged);
}

void InputTextTransformer::OnValueChanged(const std::string& text) {
  if (applying) return;  // its own writing
  applying = true;
  ScopeExit done([this] { applying = false; });
  const std::string prepared = Prepare(text);
  std::string mapped;
  int index = 0;
  for (std::string_view rest = prepared; !rest.empty();) {
    char32_t character = NextCharacter(rest);
    mapped += MapChar(character, index);
    index += character > 0xFFFF ? 2 : 1;
  }
  int caret = field->CaretPosition() + TextLength(mapped) - index;
  field->SetText(mapped);
  field->SetCaretPosition(caret);
}

}  // namespace game
