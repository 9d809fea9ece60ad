#pragma once

#include "framework/component.h"
#include "platform/graphics/particles.h"

namespace game {

/// On weapons: what is seen at the muzzle with each shot.
class MuzzleEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0.5f;  // seconds
  FIELDS(Behaviour, Prefab, Lifetime)
};

/// On weapons: particles at the muzzle while the trigger is held, with the light of their prefab.
class MuzzleParticleSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
  Ref<ParticleSystem> Particles;
  Ref<Behaviour> Companion;
};
/// Beside a light that flares up: goes on and off with it.
class EffectCompanion : public Behaviour {
 public:
  FIELDS(Behaviour)
};

/// On weapons that connect two places: one end before the muzzle, or the other one on the target.
class TwoEndedEffect : public Behaviour, public IComponent {
 public:
  Ref<ParticleSystem> PrefabA, PrefabB;
  float Distance = 0;  // metres: of the first end from the muzzle, and of the second one from the hit
  FIELDS(Behaviour, PrefabA, PrefabB, Distance)
  Ref<ParticleSystem> EndA, EndB;
  Ref<Behaviour> CompanionA, CompanionB;

  void Init(const Ref<Transform>& muzzle);
};

}  // namespace game
