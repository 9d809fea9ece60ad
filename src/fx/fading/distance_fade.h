#pragma once

#include "framework/component.h"

namespace game {

/// Objects that are seen from near only.
class DistanceFadeSettings : public Behaviour, public IComponent {
 public:
  float NearDistance = 0, FarDistance = 0;  // metres
  float FadeSpeed = 0;                      // of the opacity, per second
  FIELDS(Behaviour, NearDistance, FarDistance, FadeSpeed)
};

}  // namespace game
