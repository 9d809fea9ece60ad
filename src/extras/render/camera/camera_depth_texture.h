#pragma once

#include "framework/framework.h"

namespace game {

/// Lets its camera render a depth texture, unless it renders one of another kind already.
class CameraDepthTexture : public Behaviour {
 public:
  void Start() override;
};

}  // namespace game
