/*
 * Shows the label of a choice and reports the choice when its toggle is switched on. Switching off
 * is ignored, so moving from one option to another reports only the new one.
 */
#include "extras/ui/buttons/toggle_option_item.h"

#include "platform/ui/ui.h"

namespace game {

void ToggleOptionItem::Setup(Choice option) {
  Option = std::move(option);
  Label->SetContent(Option.Label);
}

void ToggleOptionItem::OnToggleChanged(bool on) {
  if (on && OnChosen) OnChosen(Option);
}

void ToggleOptionItem::Bind() {
  GetComponent<Toggle>()->OnValueChanged.AddListener(this, &ToggleOptionItem::OnToggleChanged);
}

}  // namespace game
