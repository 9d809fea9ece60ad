/*
 * Deactivates the four parts before the base class closes the popup; all four must be set.
 */
#include "extras/ui/popups/resetting_popup.h"

namespace game {

void ResettingPopup::Close() {
  for (const auto& part : {PartA, PartB, PartC, PartD}) part->GetGameObject()->SetActive(false);
  PopupBase::Close();
}

}  // namespace game
