#pragma once

#include "framework/component.h"
#include "platform/graphics/particles.h"

namespace game {

/// On weapons: an effect at the muzzle with each shot.
class MuzzleEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0.5f;  // seconds
  FIELDS(Behaviour, Prefab, Lifetime)
};

/// On weapons: particles and a light at the muzzle while the trigger is held.
class MuzzleParticleSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  Ref<ParticleSystem> Particles;
  Ref<Behaviour> Companion;
};

/// On weapons with a continuous stream: particles where the stream ends. `PrefabA` is for surfaces, `PrefabB` for
/// targets.
class TwoEndedEffect : public Behaviour, public IComponent {
 public:
  Ref<ParticleSystem> PrefabA, PrefabB;
  float Distance = 0;  // metres between the particles and the point that was hit
  FIELDS(Behaviour, PrefabA, PrefabB, Distance)
  Ref<ParticleSystem> EndA, EndB;
  Ref<Behaviour> CompanionA, CompanionB;

  void Init(const Ref<Transform>& muzzle);
};

}  // namespace game
