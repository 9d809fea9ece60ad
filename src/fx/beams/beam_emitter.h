#pragma once

#include "framework/component.h"

namespace game {

/// On the turrets of weapons that light up their surroundings. The light grows as the charge falls.
struct BeamEmitter : Behaviour, IComponent {};

/// On the same weapon: the global shader property with the position and the strength of its light.
struct ShaderPropertyIdComponent : PlainComponent {
  int Id = 0;
  FIELDS(PlainComponent, Id)
};

}  // namespace game
