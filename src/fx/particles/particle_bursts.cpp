#include "fx/particles/particle_bursts.h"

#include "platform/graphics/material.h"
#include "platform/graphics/shader.h"

namespace game {

static const std::string GlowShader =
    Shader::Define({.Name = "GlowingParticles", .Queue = 3200, .Tags = {{"Blend", "Added"}}});

static Ref<ParticleSystem> AddSystem(GameObject& object, const ParticleBursts::Look& look) {
  Ref<ParticleSystem> particles = object.AddComponent<ParticleSystem>();
  particles->Main.StartLifetime = look.Lifetime;
  particles->Main.StartSpeed = look.Speed;
  particles->Main.StartSize = look.Size;
  particles->Main.StartColor.Color = look.Color;
  particles->SizeOverLifetime.Curve =
      look.Glows ? AnimationCurve::Linear(0, 1, 1, 0.3f) : AnimationCurve::Linear(0, 0.6f, 1, 1.4f);
  if (look.Glows)
    object.AddComponent<ParticleSystemRenderer>()->SetSharedMaterial(New<Material>(Shader::Find(GlowShader)));
  return particles;
}

void ParticleReplay::OnEnable() {
  GetComponent<ParticleSystem>()->Clear();
  GetComponent<ParticleSystem>()->Play();
}

Ref<ParticleSystem> ParticleBursts::Add(GameObject& object, const Look& look) {
  Ref<ParticleSystem> particles = AddSystem(object, look);
  particles->Main.Duration = 60;  // a system repeats its bursts: the effect must be over before that
  particles->Emission.RateOverTimeMultiplier = 0;
  particles->Emission.Bursts = {{0, look.Count, look.Count}};
  object.AddComponent<ParticleReplay>();
  return particles;
}

Ref<ParticleSystem> ParticleBursts::AddPlume(GameObject& object, const Look& look) {
  Ref<ParticleSystem> particles = AddSystem(object, look);
  object.GetTransform()->SetLocalRotation(Quaternion::LookRotation(Vector3::Up, Vector3::Back));
  particles->Main.SimulationSpace = SimulationSpace::World;
  particles->Emission.RateOverTimeMultiplier = static_cast<float>(look.Count);
  return particles;
}

}  // namespace game
