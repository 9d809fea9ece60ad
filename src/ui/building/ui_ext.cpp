/*
 * Reads and sets the state of buttons, and writes numbers into labels.
 */
#include "ui/building/ui_ext.h"

#include "platform/ui/button.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/text.h"

namespace game {

bool UiExt::IsButtonInteractable(const Component& component) {
  Ref<CanvasGroup> group = component.GetComponent<CanvasGroup>();
  // A CanvasGroup on the same object can block a button that is itself interactable.
  if (group && !group->Interactable) return false;
  Ref<Button> button = component.GetComponent<Button>();
  // An object without a Button gives false here, whereas SetButtonInteractable requires one.
  return button && button->Enabled() && button->Interactable();
}
void UiExt::SetButtonInteractable(const Component& component, bool value) {
  component.GetComponent<Button>()->SetInteractable(value);
}
void UiExt::SetNumber(Text& label, std::int32_t value) { label.SetContent(std::to_string(value)); }

}  // namespace game
