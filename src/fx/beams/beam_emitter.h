#pragma once

#include "framework/component.h"

namespace game {

/// On the turrets of weapons that light up their surroundings. The light grows as the charge falls.
struct BeamEmitter : Behaviour, IComponent {};

/// On a weapon with a BeamEmitter: the global shader property with the position and the strength of the light.
struct ShaderPropertyIdComponent : PlainComponent {
  int Id = 0;
  FIELDS(PlainComponent, Id)
};

}  // namespace game
