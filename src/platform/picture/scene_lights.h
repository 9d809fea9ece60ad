#pragma once

#include <vector>

#include "platform/core/color.h"
#include "platform/core/vector.h"

namespace platform {

/// The current lights of a scene, for the objects of each layer.
class SceneLights {
 public:
  explicit SceneLights(bool hasOcclusion);
  Color At(const Vector3& place, const Vector3& normal, int layer) const;
  Color FromAllSides(int layer) const;  // white in full sunlight

 private:
  struct Sun {
    Vector3 ToSun;
    platform::Color Color;  // multiplied by its intensity
    int Layers;
  };
  struct Lamp {
    Vector3 Place;
    platform::Color Color;
    float Range;
    int Layers;
  };
  bool hasOcclusion;
  std::vector<Sun> suns;
  std::vector<Lamp> lamps;
};

}  // namespace platform
