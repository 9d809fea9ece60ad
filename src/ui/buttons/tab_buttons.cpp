/*
 * Switches between tabs that share a parent: Select locks and marks its own tab, then calls the
 * virtual Deselect on its sibling tabs, so a TintedTabButton also gets its normal colour back.
 */
#include "ui/buttons/tab_buttons.h"

#include "platform/ui/graphic.h"
#include "platform/ui/selectable.h"
#include "ui/building/control_look.h"

namespace game {

Ref<Selectable> TabButton::SelectableOf(const Component& component) { return component.GetComponent<Selectable>(); }

void TabButton::Select() {
  SelectableOf(*this)->SetInteractable(false);
  Indicator->SetActive(true);
  ControlLook::SetChosen(*this, true);
  for (auto& sibling : GetTransform()->Parent()->Children()) {
    if (auto tab = sibling->GetComponent<TabButton>(); tab && tab != this) tab->Deselect();
  }
}

void TabButton::Deselect() {
  auto button = SelectableOf(*this);
  button->SetInteractable(true);
  Indicator->SetActive(false);
  ControlLook::SetChosen(*this, false);
  // Ends a hover state that the button may have kept while it was not interactable.
  button->OnPointerExit(nullptr);
}

void TintedTabButton::Select() {
  TabButton::Select();
  GetComponentInChildren<Graphic>(true)->SetColor(SelectedColor);
}

void TintedTabButton::Deselect() {
  TabButton::Deselect();
  GetComponentInChildren<Graphic>(true)->SetColor(NormalColor);
}

}  // namespace game
