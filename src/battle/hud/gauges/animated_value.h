#pragma once

#include "framework/framework.h"

namespace game {

/// A number that a clip moves and others read in every frame.
struct AnimatedValue : Behaviour {
  float Value = 0;
  FIELDS(Behaviour, Value)
};

/// A whole number that a prefab brings.
struct IntSetting : Behaviour {
  int Value = 2;
  FIELDS(Behaviour, Value)
};

}  // namespace game
