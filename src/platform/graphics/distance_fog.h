#pragma once

#include "platform/core/color.h"

namespace platform {

/// Fog that hides more of an object the farther away it is from the camera.
struct DistanceFog {
  platform::Color Color;
  float Start = 0;    // metres from the camera
  float Density = 0;  // share that one metre of fog hides; 0 means no fog
  float HighestOpacity = 1;
};

}  // namespace platform
