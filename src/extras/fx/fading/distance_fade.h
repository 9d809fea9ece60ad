#pragma once

#include "framework/component.h"

namespace game {

/// On objects that are visible only from nearby.
class DistanceFadeSettings : public Behaviour, public IComponent {
 public:
  float NearDistance = 0, FarDistance = 0;  // metres
  float FadeSpeed = 0;                      // change of the opacity per second
  FIELDS(Behaviour, NearDistance, FarDistance, FadeSpeed)
};

}  // namespace game
