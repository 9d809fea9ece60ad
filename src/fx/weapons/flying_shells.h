#pragma once

#include "framework/component.h"

namespace game {

/// On weapons with slow shells: the look of the shells.
class FlyingShellSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;   // flies with each shell
  Ref<GameObject> Burst;    // effect at the end of the flight
  float BurstLifetime = 1;  // seconds
  FIELDS(Behaviour, Prefab, Burst, BurstLifetime)
};

}  // namespace game
