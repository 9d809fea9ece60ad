/*
 * Opens with the submit button disabled and the input field ready for typing.
 */
#include "extras/ui/popups/input_popup.h"

#include "platform/ui/ui.h"

namespace game {

void InputPopup::Open() {
  PopupBase::Open();
  SubmitButton->SetInteractable(false);
  Focus();
}

void InputPopup::Focus() { InputField->ActivateInputField(); }

}  // namespace game
