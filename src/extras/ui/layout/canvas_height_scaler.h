#pragma once

#include "framework/framework.h"

namespace game {

/// Scales its object in proportion to the height of the canvas. On a screen that is narrower than the design, the
/// proportion is inverse.
class CanvasHeightScaler : public Behaviour {
 public:
  std::int32_t ReferenceHeight = 1080;
  float DesignWidth = 1920, DesignHeight = 1080;
  FIELDS(Behaviour, ReferenceHeight, DesignWidth, DesignHeight)

  void Update() override;
};

}  // namespace game
