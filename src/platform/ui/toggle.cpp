/*
 * Switches toggles on and off and keeps their group consistent. Clicks and submits end in
 * `SetIsOn`, and turning a toggle on calls `NotifyToggleOn`, which in turn calls `SetIsOn(false)`
 * on the others. A toggle joins the group's list when it is enabled and leaves it when it is
 * disabled.
 */
#include "platform/ui/toggle.h"

#include <algorithm>

namespace platform {

void Toggle::SetIsOn(bool value) {
  if (isOn == value) return;
  bool isGrouped = group && group->IsActive() && IsActive();
  // Set before the group is asked. `AnyTogglesOn` must not count this toggle when it goes off, and
  // must find it when the others go off in turn, or the last of them would stay on.
  isOn = value;
  if (isGrouped && !value && !group->AllowSwitchOff && !group->AnyTogglesOn()) {
    isOn = true;  // one toggle of the group must stay on
    return;
  }
  if (isGrouped && value) group->NotifyToggleOn(this);
  OnValueChanged.Invoke(isOn);
}

void Toggle::SetGroup(const Ref<ToggleGroup>& value) {
  if (group) group->UnregisterToggle(this);
  group = value;
  if (!group || !IsActive()) return;
  group->RegisterToggle(this);
  if (isOn) group->NotifyToggleOn(this);
}

void Toggle::OnPointerClick(PointerEventData* data) {
  if (data && data->Button != PointerButton::Left) return;
  OnSubmit(data);
}

void Toggle::OnSubmit(BaseEventData* data) {
  if (IsActive() && IsInteractable()) SetIsOn(!isOn);
}

void Toggle::OnEnable() {
  Selectable::OnEnable();
  SetGroup(Ref<ToggleGroup>(group));
}

void Toggle::OnDisable() {
  if (group) group->UnregisterToggle(this);
  Selectable::OnDisable();
}

void ToggleGroup::RegisterToggle(const Ref<Toggle>& toggle) {
  if (std::find(toggles.begin(), toggles.end(), toggle) == toggles.end()) toggles.push_back(toggle);
}

void ToggleGroup::UnregisterToggle(const Ref<Toggle>& toggle) { std::erase(toggles, toggle); }

std::vector<Ref<Toggle>> ToggleGroup::ActiveToggles() const {
  std::vector<Ref<Toggle>> on;
  for (auto& toggle : toggles) {
    if (toggle && toggle->IsOn()) on.push_back(toggle);
  }
  return on;
}

bool ToggleGroup::AnyTogglesOn() const { return !ActiveToggles().empty(); }

void ToggleGroup::NotifyToggleOn(const Ref<Toggle>& toggle) {
  // Loops over a copy, because listeners called by `SetIsOn` may register or remove toggles.
  for (auto& other : std::vector(toggles)) {
    if (other && other != toggle) other->SetIsOn(false);
  }
}

}  // namespace platform
