/*
 * Switches whether controls react to input. Set expects both a selectable and a canvas group on
 * the control, and lowers the opacity to 0.2 when off, while Enable leaves the opacity as it is.
 */
#include "extras/ui/buttons/interactable_toggle.h"

#include "platform/ui/canvas_group.h"
#include "platform/ui/selectable.h"

namespace game {

void InteractableToggle::Set(const Ref<Component>& control, bool isOn) {
  control->GetComponent<Selectable>()->SetInteractable(isOn);
  control->GetComponent<CanvasGroup>()->Alpha = isOn ? 1 : 0.2f;
}

void SelectableEnabler::Enable() { GetComponent<Selectable>()->SetInteractable(true); }

}  // namespace game
