#pragma once

#include "framework/component.h"

namespace game {

// Settings stand on the prefabs of what fades. Seconds, metres.

/// Wrecks: this appears in their place and fades away.
class FadingEffectSource : public Behaviour {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
class FadingEffectSettings : public Behaviour, public IComponent {
 public:
  float FadeInDuration = 0, LifeDuration = 0;
  FIELDS(Behaviour, FadeInDuration, LifeDuration)
};

/// Destroyed objects that shrink and fade away.
class ShrinkFadeSettings : public Behaviour, public IComponent {
 public:
  float Duration = 0;
  float TargetScaleY = 0, TargetScaleXZ = 0;  // reached by those that take one second
  FIELDS(Behaviour, Duration, TargetScaleY, TargetScaleXZ)
};

/// Objects that are seen from near only.
class DistanceFadeSettings : public Behaviour, public IComponent {
 public:
  float NearDistance = 0, FarDistance = 0;
  float FadeSpeed = 0;  // of the opacity, per second
  FIELDS(Behaviour, NearDistance, FarDistance, FadeSpeed)
};

}  // namespace game
