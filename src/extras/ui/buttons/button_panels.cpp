/*
 * Connects two buttons to one handler, and controls the visibility and interaction of a set of
 * buttons.
 */
#include "extras/ui/buttons/button_panels.h"

#include "platform/ui/button.h"

namespace game {

void TwoButtonPanel::Awake() {
  for (auto& button : {FirstButton, SecondButton}) button->OnClick.AddListener(this, &TwoButtonPanel::OnClick);
}

// Couples both states, so a button that is shown again can also be pressed, even if
// SetInteractable had disabled it before.
void ButtonPairPanel::Offer(GameObject& button, bool value) {
  button.SetActive(value);
  button.GetComponent<Button>()->SetInteractable(value);
}
void ButtonPairPanel::SetButtons(bool a, bool b) {
  Offer(*ButtonA, a);
  Offer(*ButtonB, b);
}
// Leaves visibility alone. A later SetButtons call overrides the value set here.
void ButtonPairPanel::SetInteractable(bool value) {
  for (auto& button : {ButtonA, ButtonB}) button->GetComponent<Button>()->SetInteractable(value);
}

}  // namespace game
