#pragma once

#include "framework/component.h"

namespace game {

/// On weapons whose shells take their time: what is seen of them.
class FlyingShellSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;   // flies with each
  Ref<GameObject> Burst;    // where it ends
  float BurstLifetime = 1;  // seconds
  FIELDS(Behaviour, Prefab, Burst, BurstLifetime)
};

}  // namespace game
