#pragma once

#include <vector>

#include "platform/core/color.h"
#include "platform/core/vector.h"

namespace platform {

/// The lights of a scene at one moment.
class SceneLights {
 public:
  SceneLights();
  Color At(const Vector3& place, const Vector3& normal) const;

 private:
  struct Lamp {
    Vector3 Place;
    platform::Color Color;  // times its intensity
    float Range;
  };
  Vector3 toSun;
  std::vector<Lamp> lamps;
};

}  // namespace platform
