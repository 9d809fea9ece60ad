#pragma once

#include "framework/framework.h"

namespace game {

struct InteractableToggle {
  static void Set(const Ref<Component>& control, bool isOn);  // it fades while it is off
};

class SelectableEnabler : public Behaviour {
 public:
  FIELDS(Behaviour)
  void Enable();
};

}  // namespace game
