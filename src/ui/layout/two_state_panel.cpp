/*
 * Switches two objects so that one is active, with Extra following StateB.
 */
#include "ui/layout/two_state_panel.h"

namespace game {

void TwoStatePanel::Show(bool isSecond) {
  StateA->SetActive(!isSecond);
  StateB->SetActive(isSecond);
  Extra->GetGameObject()->SetActive(isSecond);
}

}  // namespace game
