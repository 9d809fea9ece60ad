#pragma once

#include "framework/framework.h"

namespace game {

/// Makes a control interactable or not.
struct InteractableToggle {
  static void Set(const Ref<Component>& control, bool isOn);  // the control is faded while off
};

/// Makes the control on its object interactable when a button or clip calls it.
class SelectableEnabler : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Enable();
};

}  // namespace game
