#pragma once

#include "battle/world/effects/surface_effects.h"
#include "framework/component.h"
#include "framework/event.h"
#include "platform/audio/audio_source.h"
#include "platform/physics/contacts.h"

namespace game {

/// On a body: collisions throw up particles that fit the surface, with a pause between two effects.
class CollisionImpactEffect : public Behaviour, public ContactListener {
 public:
  Ref<SurfaceEffectTable> Table;  // if null, the table of the scene is used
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

/// On the prefab of an explosion. Its sound can last longer than its particles.
class ImpactEffectPrefab : public Behaviour, public IComponent {
 public:
  Ref<ParticleSystem> Particles;
  Ref<AudioSource> Sound;
  FIELDS(Behaviour, Particles, Sound)
};

/// On objects that explode: an effect with the size of the blast.
class BlastEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;  // has an ImpactEffectPrefab; appears at the position of this behaviour
  FIELDS(Behaviour, Prefab)
};

/// On vehicles: the shape from which particles start when the vehicle explodes.
class MeshBurstSettings : public Behaviour, public IComponent {
 public:
  Ref<ParticleSystem> Prefab;
  Ref<platform::Mesh> Mesh;
  FIELDS(Behaviour, Prefab, Mesh)
};

/// On weapons: particles that stay attached to every target.
class AttachedHitEffectSettings : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct AttachEffectEvent : EcsEvent {
  Ref<GameObject> Prefab;
  Vector3 LocalPosition;  // relative to the body of the entity that gets the effect
  FIELDS(EcsEvent, Prefab, LocalPosition)
};

}  // namespace game
