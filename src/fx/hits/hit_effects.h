#pragma once

#include "framework/component.h"

namespace game {

// On weapons and projectile weapons: effects where their shots hit. Lifetimes are in seconds.

/// An effect at each target that was hit, and at the end of the shot.
class HitEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 2;
  FIELDS(Behaviour, Prefab, Lifetime)
};
/// A short mark at each target that was hit, and at the end of the shot.
class HitMarkEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0.5f;
  FIELDS(Behaviour, Prefab, Lifetime)
};
/// One effect in the middle of all targets that were hit. Without a target, it is at the end of the shot.
class HitCentreEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> StaticHitPrefab, TargetHitsPrefab;
  float StaticHitLifetime = 0, TargetHitsLifetime = 0;
  FIELDS(Behaviour, StaticHitPrefab, TargetHitsPrefab, StaticHitLifetime, TargetHitsLifetime)
};
/// An effect at each surface that was hit, moved back towards the muzzle.
class HitPointEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0;
  float BackOffset = 0;  // metres
  bool Enabled = true;   // if true, each shot also shows the effect on the surface that the weapon aims at
  FIELDS(Behaviour, Prefab, Lifetime, BackOffset, Enabled)
};

}  // namespace game
