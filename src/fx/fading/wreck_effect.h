#pragma once

#include "framework/component.h"

namespace game {

/// On a vehicle: an object that replaces the wreck, then fades out.
class FadingEffectSource : public Behaviour {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
class FadingEffectSettings : public Behaviour, public IComponent {
 public:
  float FadeInDuration = 0, LifeDuration = 0;  // seconds
  FIELDS(Behaviour, FadeInDuration, LifeDuration)
};

}  // namespace game
