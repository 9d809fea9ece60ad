#pragma once

#include "framework/component.h"

namespace game {

/// Destroyed objects that shrink and fade away.
class ShrinkFadeSettings : public Behaviour, public IComponent {
 public:
  float Duration = 0;                         // seconds
  float TargetScaleY = 0, TargetScaleXZ = 0;  // reached by those that take one second
  FIELDS(Behaviour, Duration, TargetScaleY, TargetScaleXZ)
};

}  // namespace game
