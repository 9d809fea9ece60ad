#pragma once

#include "framework/framework.h"

namespace game {

/// Scales its object in proportion to the height of the canvas.
class CanvasHeightScaler : public Behaviour {
 public:
  std::int32_t ReferenceHeight = 1080;
  float DesignWidth = 1920, DesignHeight = 1080;
  FIELDS(Behaviour, ReferenceHeight, DesignWidth, DesignHeight)

  void Update() override;
};

}  // namespace game
