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
  void SetIsOn(bool value);  // in a group the others go off and notify before this one notifies
  Ref<ToggleGroup> Group() const { return group; }
  void SetGroup(const Ref<ToggleGroup>& value);

  void OnPointerClick(PointerEventData* data) override;
  void OnSubmit(BaseEventData* data) override;
  void OnEnable() override;
  void OnDisable() override;
};

/// Of its toggles at most one is on.
class ToggleGroup : public UIBehaviour {
 public:
  bool AllowSwitchOff = false;  // the one that is on can be switched off by a click
  FIELDS(UIBehaviour, AllowSwitchOff)

  void RegisterToggle(const Ref<Toggle>& toggle);  // changes no state
  void UnregisterToggle(const Ref<Toggle>& toggle);
  bool AnyTogglesOn() const;
  std::vector<Ref<Toggle>> ActiveToggles() const;  // those that are on
  void NotifyToggleOn(const Ref<Toggle>& toggle);  // switches the others off

 private:
  std::vector<Ref<Toggle>> toggles;
};

}  // namespace platform
