#pragma once

#include "platform/core/behaviour.h"
#include "platform/graphics/distance_fog.h"

namespace platform {

/// Changes the picture of the camera on the same object, below the user interface.
class ScreenGrade final : public EngineBehaviour {
 public:
  float Saturation = 1;  // 0 is grey, 1 unchanged
  float Exposure = 0;    // in stops: 1 doubles the light
  float Vignette = 0;    // darkness of the corners, from 0 to 1
  float Glow = 0;        // glow of bright areas, from 0 to 1
  bool HasGrain = false, HasFringes = false, HasSmoothEdges = false, HasOcclusion = false;
  FIELDS(EngineBehaviour, Saturation, Exposure, Vignette, Glow, HasGrain, HasFringes, HasSmoothEdges, HasOcclusion)
  DistanceFog Fog;  // does not cover effects and other transparent objects
};

}  // namespace platform
