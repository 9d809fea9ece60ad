#pragma once

#include "framework/framework.h"

namespace game {

class WaterDepthQuality;

/// Passes the direction of the sun to the water on the same object.
class WaterSunDirection : public Behaviour {
 public:
  Ref<Transform> Sun;
  FIELDS(Behaviour, Sun)
  Ref<WaterDepthQuality> QualityComponent;

  void Update() override;
};

}  // namespace game
