#pragma once

#include "framework/framework.h"

namespace game {

/// Switches a control on and off.
struct InteractableToggle {
  static void Set(const Ref<Component>& control, bool isOn);  // it fades while it is off
};

/// Switches the control on its object on, for a button or a clip to call.
class SelectableEnabler : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Enable();
};

}  // namespace game
