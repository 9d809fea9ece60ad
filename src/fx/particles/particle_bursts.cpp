/*
 * Builds particle systems in code for prefabs. All three builders start from the same basic setup,
 * which applies the look and ties the object to the quality scaling. A burst then emits everything
 * at time zero and gets a replay component for reuse, a jet is a burst with another shape, and a
 * plume emits steadily.
 */
#include "fx/particles/particle_bursts.h"

#include "fx/quality_effects.h"
#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"

namespace game {

static const std::string GlowShader =
    Shader::Define({.Name = "GlowingParticles", .Queue = 3200, .Tags = {{"Blend", "Added"}}});

/// Reduces the number of particles at low quality. Does nothing if an object above already does so.
static void FollowQuality(GameObject& object) {
  // The search begins at the object itself, so a second system on the same object adds no second
  // scaler.
  for (Ref<Transform> place = object.GetTransform(); place; place = place->Parent()) {
    if (place->GetComponent<ParticleQualityScaler>()) return;
  }
  object.AddComponent<ParticleQualityScaler>()->Scales = {0.4f, 0.5f, 0.6f, 0.75f, 0.9f, 1};
}

static Ref<ParticleSystem> AddSystem(GameObject& object, const ParticleBursts::Look& look) {
  Ref<ParticleSystem> particles = object.AddComponent<ParticleSystem>();
  particles->Main.StartLifetime = look.Lifetime;
  particles->Main.StartSpeed = look.Speed;
  particles->Main.StartSize = look.Size;
  particles->Main.StartColor.Color = look.Color;
  // The curve multiplies the start size over the particle's life. At size 2, glowing particles
  // shrink from 2 to 0.6 and others grow from 1.2 to 2.8.
  particles->SizeOverLifetime.Curve =
      look.Glows ? AnimationCurve::Linear(0, 1, 1, 0.3f) : AnimationCurve::Linear(0, 0.6f, 1, 1.4f);
  if (look.Glows)
    object.AddComponent<ParticleSystemRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(GlowShader)));
  FollowQuality(object);
  return particles;
}

void ParticleReplay::OnEnable() {
  // Particles left from the previous use are removed first, so they do not mix with the new burst.
  GetComponent<ParticleSystem>()->Clear();
  GetComponent<ParticleSystem>()->Play();
}

Ref<ParticleSystem> ParticleBursts::Add(GameObject& object, const Look& look) {
  Ref<ParticleSystem> particles = AddSystem(object, look);
  particles->Main.Duration = 60;  // longer than the effect, because a system repeats its bursts
  particles->Emission.RateOverTimeMultiplier = 0;
  // Minimum and maximum are equal, so the burst has exactly this count.
  particles->Emission.Bursts = {{0, look.Count, look.Count}};
  constexpr int toAllSides = 0;
  particles->Shape.Type = toAllSides;
  object.AddComponent<ParticleReplay>();
  return particles;
}

Ref<ParticleSystem> ParticleBursts::AddJet(GameObject& object, const Look& look) {
  Ref<ParticleSystem> particles = Add(object, look);
  // This replaces the shape that Add has set for all directions, so it has to come after that
  // call.
  particles->Shape = {};
  return particles;
}

Ref<ParticleSystem> ParticleBursts::AddPlume(GameObject& object, const Look& look) {
  Ref<ParticleSystem> particles = AddSystem(object, look);
  // Particles start along the object's forward axis, which is turned upwards here relative to its
  // parent.
  object.GetTransform()->SetLocalRotation(Quaternion::LookRotation(Vector3::Up, Vector3::Back));
  particles->Main.SimulationSpace = SimulationSpace::World;
  particles->Emission.RateOverTimeMultiplier = static_cast<float>(look.Count);
  return particles;
}

}  // namespace game
