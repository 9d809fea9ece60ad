/*
 * Fills the hint's label with its localized sentence, the value set in its colour.
 */
#include "ui/popups/slot_hint_message.h"

#include "platform/ui/text.h"
#include "ui/popups/coloured_value_text.h"

namespace game {

void SlotHintMessage::Show(std::string_view value) {
  Label->SetContent(ColouredValueText::Fill(Template, ValueColour, value));
}

}  // namespace game
