#pragma once

#include "platform/core/behaviour.h"

namespace platform {

/// On the object of a camera: how its picture is changed before the interface comes in front of it.
class ScreenGrade final : public EngineBehaviour {
 public:
  float Saturation = 1;  // 0 grey
  float Vignette = 0;    // how much darker the corners are, to 1
  float Glow = 0;        // of what shines, to 1
  bool HasGrain = false, HasFringes = false, HasSmoothEdges = false, HasOcclusion = false;
  FIELDS(EngineBehaviour, Saturation, Vignette, Glow, HasGrain, HasFringes, HasSmoothEdges, HasOcclusion)
};

}  // namespace platform
