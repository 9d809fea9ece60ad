#pragma once

#include "framework/component.h"

namespace game {

/// On the same object as a light that flares up: enabled and disabled together with the light.
class EffectCompanion : public Behaviour {
 public:
  FIELDS(Behaviour)
};

}  // namespace game
