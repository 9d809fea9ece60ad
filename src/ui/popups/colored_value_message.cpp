/*
 * Switches a popup between an input state and a message state, of which one is active at a time.
 */
#include "ui/popups/colored_value_message.h"

#include "platform/ui/input_field.h"
#include "platform/ui/text.h"
#include "ui/building/widget_tree.h"
#include "ui/popups/coloured_value_text.h"

namespace game {

void ColoredValueMessage::Open() {
  PopupBase::Open();
  ResetToInput();
  // The button stays off until other code enables it. ResetToInput alone does not change it.
  ConfirmButton->SetInteractable(false);
}

void ColoredValueMessage::ResetToInput() {
  MessageState->SetActive(false);
  InputState->SetActive(true);
  // The input state is activated first, so that the field is not focused while that state is still
  // off.
  InputField->ActivateInputField();
}

void ColoredValueMessage::Show(std::string_view value) {
  MessageText->SetContent(ColouredValueText::Fill(MessageKey, ValueColour, value));
  InputState->SetActive(false);
  MessageState->SetActive(true);
}

void ColoredValueMessage::SetTitleShown(bool shown) {
  TitleText->SetContent(shown ? TitleKey.Text() : "");
  // Without a title the row shrinks from 80 to 30 instead of vanishing.
  WidgetTree::SetHeight(TitleText->GetRectTransform(), shown ? 80 : 30);
}

}  // namespace game
