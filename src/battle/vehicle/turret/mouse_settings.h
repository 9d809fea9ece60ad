#pragma once

#include "framework/component.h"

namespace game {

/// On the entity of the player's options: the choices for the mouse.
struct MouseControlSettings : PlainComponent {
  bool UseMouse = true, Invert = false;
  float Sensitivity = 1;
  FIELDS(PlainComponent, UseMouse, Invert, Sensitivity)
};

}  // namespace game
