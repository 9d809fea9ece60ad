#pragma once

#include "platform/core/engine_event.h"
#include "platform/ui/selectable.h"

namespace platform {

class ToggleGroup;

class Toggle : public Selectable, public IPointerClickHandler, public ISubmitHandler {
  bool isOn = false;
  Ref<ToggleGroup> group;

 public:
  EngineEvent<bool> OnValueChanged;
  FIELDS(Selectable, isOn, group, OnValueChanged)

  bool IsOn() const { return isOn; }
  void SetIsOn(bool value);  // in a group, the other toggles are turned off first
  Ref<ToggleGroup> Group() const { return group; }
  void SetGroup(const Ref<ToggleGroup>& value);

  void OnPointerClick(PointerEventData* data) override;
  void OnSubmit(BaseEventData* data) override;
  void OnEnable() override;
  void OnDisable() override;
};

/// Keeps at most one of its toggles on.
class ToggleGroup : public UIBehaviour {
 public:
  bool AllowSwitchOff = false;  // a click can turn the active toggle off
  FIELDS(UIBehaviour, AllowSwitchOff)

  void RegisterToggle(const Ref<Toggle>& toggle);  // does not turn any toggle on or off
  void UnregisterToggle(const Ref<Toggle>& toggle);
  bool AnyTogglesOn() const;
  std::vector<Ref<Toggle>> ActiveToggles() const;  // toggles that are on
  void NotifyToggleOn(const Ref<Toggle>& toggle);  // turns the other toggles off

 private:
  std::vector<Ref<Toggle>> toggles;
};

}  // namespace platform
