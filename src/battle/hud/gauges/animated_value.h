#pragma once

#include "framework/framework.h"

namespace game {

/// A number that an animation clip changes and other code reads in each frame.
struct AnimatedValue : Behaviour {
  float Value = 0;
  FIELDS(Behaviour, Value)
};

/// An integer that a prefab sets.
struct IntSetting : Behaviour {
  int Value = 2;
  FIELDS(Behaviour, Value)
};

}  // namespace game
