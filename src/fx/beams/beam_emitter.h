#pragma once

#include "framework/component.h"

namespace game {

/// On the turrets of weapons that light up what is around this place, the more the less charge is left.
struct BeamEmitter : Behaviour, IComponent {};

/// The shader property that tells everything where that is.
struct ShaderPropertyIdComponent : PlainComponent {
  int Id = 0;
  FIELDS(PlainComponent, Id)
};

}  // namespace game
