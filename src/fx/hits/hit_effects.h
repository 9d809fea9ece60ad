#pragma once

#include "framework/component.h"

namespace game {

// On weapons and projectile weapons: what is seen where their shots hit. Lifetimes in seconds.

/// At each thing that was hit, and where the shot ended.
class HitEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 2;
  FIELDS(Behaviour, Prefab, Lifetime)
};
/// The same, for short marks.
class HitMarkEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0.5f;
  FIELDS(Behaviour, Prefab, Lifetime)
};
/// In the middle of all targets that were hit; without one, where the shot ended.
class HitCentreEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> StaticHitPrefab, TargetHitsPrefab;
  float StaticHitLifetime = 0, TargetHitsLifetime = 0;
  FIELDS(Behaviour, StaticHitPrefab, TargetHitsPrefab, StaticHitLifetime, TargetHitsLifetime)
};
/// On the surface of what was hit, some way back towards the muzzle.
class HitPointEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0;
  float BackOffset = 0;  // metres
  bool Enabled = true;   // with every shot also on the surface that the weapon aims at
  FIELDS(Behaviour, Prefab, Lifetime, BackOffset, Enabled)
};

}  // namespace game
