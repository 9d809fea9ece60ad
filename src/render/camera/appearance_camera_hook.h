#pragma once

#include "framework/framework.h"

namespace game {

/// On the main camera: 0 while objects appear in that way.
class AppearanceCameraHook : public Behaviour {
 public:
  float Weight = 1;
  FIELDS(Behaviour, Weight)
};

}  // namespace game
