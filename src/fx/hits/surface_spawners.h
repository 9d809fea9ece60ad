#pragma once

#include "framework/component.h"

namespace game {

class EffectSpawner;

/// On the turrets of weapons whose shots show something before the surface where they end.
class AlongAimEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0;  // seconds
  float Distance = 0;  // metres from the surface
  FIELDS(Behaviour, Prefab, Lifetime, Distance)
};

// On the turrets of weapons that shoot projectiles: what these leave behind where they meet a surface, and where they
// bounce off.
class SurfaceSpawnerComponent : public Behaviour, public IComponent {
 public:
  Ref<EffectSpawner> Spawner;
  FIELDS(Behaviour, Spawner)
};
class BounceSpawnerComponent : public Behaviour, public IComponent {
 public:
  Ref<EffectSpawner> Spawner;
  FIELDS(Behaviour, Spawner)
};

}  // namespace game
