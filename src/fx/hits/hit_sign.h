#pragma once

#include "framework/component.h"

namespace game {

/// On vehicles: an object that appears above them when they are hit.
class HitSpawnSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 2;       // seconds
  Vector3 Offset{0, 1, 0};  // metres
  FIELDS(Behaviour, Prefab, Lifetime, Offset)
};

}  // namespace game
