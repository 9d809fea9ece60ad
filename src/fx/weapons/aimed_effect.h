#pragma once

#include "framework/component.h"

namespace game {

/// On weapons that always show where they aim. The prefab is replaced by its copy at the muzzle. Metres.
class AimedEffectSettings : public Behaviour, public IComponent {
 public:
  float AimDistance = 222.22f;  // ahead, without a target
  float ForwardOffset = 0.5f;   // before the muzzle
  Ref<GameObject> Effect;
  FIELDS(Behaviour, AimDistance, ForwardOffset, Effect)
};

/// On the effect: what it is drawn towards.
class AimedEffectTarget : public Behaviour {
 public:
  Vector3 LocalTarget;  // in the effect's space
  FIELDS(Behaviour, LocalTarget)
};

}  // namespace game
