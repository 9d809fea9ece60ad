#pragma once

#include "framework/component.h"

namespace game {

/// On the entity of an effect: its object is placed below the common object for effects.
struct EffectsRootMember : Behaviour, IComponent {
  FIELDS(Behaviour)
};

}  // namespace game
