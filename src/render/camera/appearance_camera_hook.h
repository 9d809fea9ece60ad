#pragma once

#include "framework/framework.h"

namespace game {

/// On the main camera. `Weight` is 0 while a weapon searches for objects and changes their look.
class AppearanceCameraHook : public Behaviour {
 public:
  float Weight = 1;
  FIELDS(Behaviour, Weight)
};

}  // namespace game
