#pragma once

#include "battle/world/effects/surface_effects.h"
#include "framework/component.h"
#include "framework/event.h"
#include "platform/audio/audio_source.h"
#include "platform/physics/contacts.h"

namespace game {

/// On a body: its collisions throw up what the surface is made of, each surface only so often.
class CollisionImpactEffect : public Behaviour, public ContactListener {
 public:
  Ref<SurfaceEffectTable> Table;  // that of the scene unless set
  FIELDS(Behaviour, Table)
  float Cooldown = 0;  // seconds
  Ref<SurfaceEffectVariant> LastVariant;

  void Start() override;
  void Update() override { Cooldown -= Time::DeltaTime(); }
  void OnCollisionEnter(const Collision& collision) override { OnCollision(collision); }
  void OnCollisionStay(const Collision& collision) override { OnCollision(collision); }

 private:
  void OnCollision(const Collision& collision);
};

/// On the prefab of an explosion: the sound may last longer than what is seen. With an entity of its own, that ends
/// with it.
class ImpactEffectPrefab : public Behaviour, public IComponent {
 public:
  Ref<ParticleSystem> Particles;
  Ref<AudioSource> Sound;
  FIELDS(Behaviour, Particles, Sound)
};

/// On whatever explodes, in the size of its blast.
class BlastEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;  // an ImpactEffectPrefab; appears at this behaviour's place
  FIELDS(Behaviour, Prefab)
};

/// On vehicles: when they blow up, particles leave this shape.
class MeshBurstSettings : public Behaviour, public IComponent {
 public:
  Ref<ParticleSystem> Prefab;
  Ref<platform::Mesh> Mesh;
  FIELDS(Behaviour, Prefab, Mesh)
};

/// Its entity's object stands among the effects of the scene.
struct EffectsRootMember : Behaviour, IComponent {
  FIELDS(Behaviour)
};

/// On weapons: this stays on everything that they hit.
class AttachedHitEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;  // particles
  FIELDS(Behaviour, Prefab)
};
struct AttachEffectEvent : EcsEvent {
  Ref<GameObject> Prefab;
  Vector3 LocalPosition;  // on the body of the entity that gets it
  FIELDS(EcsEvent, Prefab, LocalPosition)
};

}  // namespace game
