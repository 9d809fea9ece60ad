#pragma once

#include "framework/component.h"

namespace game {

/// On the turrets of weapons that light up their surroundings. The light grows as the charge falls.
struct BeamEmitter : Behaviour, IComponent {};

/// The shader property with the position of that light.
struct ShaderPropertyIdComponent : PlainComponent {
  int Id = 0;
  FIELDS(PlainComponent, Id)
};

}  // namespace game
