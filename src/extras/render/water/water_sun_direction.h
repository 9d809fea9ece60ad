#pragma once

#include "framework/framework.h"

namespace game {

class WaterDepthQuality;

/// Tells the water beside it where the sun shines.
class WaterSunDirection : public Behaviour {
 public:
  Ref<Transform> Sun;
  FIELDS(Behaviour, Sun)
  Ref<WaterDepthQuality> QualityComponent;

  void Update() override;
};

}  // namespace game
