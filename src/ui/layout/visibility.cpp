/*
 * Offers several ways to take interface parts out of use: zero scale, which leaves the object
 * active, disabled controls, and inactive children. The static helpers work on the component's
 * object or its parent, while the two behaviours go through their own direct children.
 */
#include "ui/layout/visibility.h"

#include <algorithm>

#include "platform/ui/button.h"
#include "ui/building/ui_ext.h"
#include "ui/buttons/paired_buttons.h"

namespace game {

void UiVisibility::SetShown(const Component& component, bool shown) {
  component.GetTransform()->SetLocalScale(shown ? Vector3::One : Vector3::Zero);
}

void UiVisibility::SetParentShown(const Component& component, bool shown) {
  SetShown(*component.GetTransform()->Parent(), shown);
}

void UiVisibility::SetInteractable(const Component& component, bool value) {
  component.GetComponent<Selectable>()->SetInteractable(value);
}

void UiVisibility::SetPairInteractable(const Component& component, bool value) {
  auto pair = component.GetComponent<PairedButtons>();
  pair->First->GetComponent<Button>()->SetInteractable(value);
  pair->Second->GetComponent<Button>()->SetInteractable(value);
}

void ChildSwitcher::HideAllExcept(std::string_view name) {
  for (auto& child : GetTransform()->Children()) {
    // The named child is skipped, not activated, so a child that was hidden before stays hidden.
    if (child->Name() != name && std::ranges::count(Keep, child) == 0) UiExt::SetActive(child, false);
  }
}

void CollapsibleGroup::Toggle() {
  Collapsed = !Collapsed;
  // The negative Y scale turns the arrow upside down while the group is open.
  Arrow->SetLocalScale({0.25f, Collapsed ? 0.25f : -0.25f, 0.25f});
  for (auto& child : GetTransform()->Children()) {
    if (child != Header) UiExt::SetActive(child, !Collapsed);
  }
}

}  // namespace game
