#pragma once

#include "framework/component.h"

namespace game {

class EffectSpawner;

/// On turrets: an effect in front of the surface where a shot ends.
class AlongAimEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0;  // seconds
  float Distance = 0;  // metres from the surface
  FIELDS(Behaviour, Prefab, Lifetime, Distance)
};

// On the turrets of weapons that fire projectiles: effects where a projectile hits a surface, and where it bounces off.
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
