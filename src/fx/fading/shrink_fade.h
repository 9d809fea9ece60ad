#pragma once

#include "framework/component.h"

namespace game {

/// On objects that shrink and fade when they are destroyed.
class ShrinkFadeSettings : public Behaviour, public IComponent {
 public:
  float Duration = 0;                         // seconds
  float TargetScaleY = 0, TargetScaleXZ = 0;  // final scale for a `Duration` of 1; longer fades shrink less
  FIELDS(Behaviour, Duration, TargetScaleY, TargetScaleXZ)
};

}  // namespace game
