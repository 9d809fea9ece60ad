#pragma once

#include "framework/framework.h"

namespace game {

/// Makes a control interactable or not.
struct InteractableToggle {
  static void Set(const Ref<Component>& control, bool isOn);  // the control is faded while off
};

/// Has a method for buttons and animation clips that makes the control on its object interactable.
class SelectableEnabler : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Enable();
};

}  // namespace game
