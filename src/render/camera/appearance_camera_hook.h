#pragma once

#include "framework/framework.h"

namespace game {

/// On the main camera. The value is 0 while objects fade in this way.
class AppearanceCameraHook : public Behaviour {
 public:
  float Weight = 1;
  FIELDS(Behaviour, Weight)
};

}  // namespace game
