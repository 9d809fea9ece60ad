#pragma once

#include "framework/component.h"

namespace game {

/// On weapons that always show where they aim. `Effect` is first a prefab, then its copy at the muzzle. Distances are
/// in metres.
class AimedEffectSettings : public Behaviour, public IComponent {
 public:
  float AimDistance = 222.22f;  // used if there is no target
  float ForwardOffset = 0.5f;   // in front of the muzzle
  Ref<GameObject> Effect;
  FIELDS(Behaviour, AimDistance, ForwardOffset, Effect)
};

/// On the effect: the point towards which it is drawn.
class AimedEffectTarget : public Behaviour {
 public:
  Vector3 LocalTarget;  // in the effect's local space
  FIELDS(Behaviour, LocalTarget)
};

}  // namespace game
