#pragma once

#include "framework/framework.h"

namespace game {

/// Lets its camera draw depth, unless it draws something already.
class CameraDepthTexture : public Behaviour {
 public:
  void Start() override;
};

}  // namespace game
