#include "fx/particles/particle_bursts.h"

namespace game {

void ParticleReplay::OnEnable() {
  GetComponent<ParticleSystem>()->Clear();
  GetComponent<ParticleSystem>()->Play();
}

Ref<ParticleSystem> ParticleBursts::Add(GameObject& object, const Look& look) {
  Ref<ParticleSystem> particles = object.AddComponent<ParticleSystem>();
  particles->Main.Duration = 60;  // a system repeats its bursts: the effect must be over before that
  particles->Main.StartLifetime = look.Lifetime;
  particles->Main.StartSpeed = look.Speed;
  particles->Main.StartSize = look.Size;
  particles->Main.StartColor.Color = look.Color;
  particles->Emission.RateOverTimeMultiplier = 0;
  particles->Emission.Bursts = {{0, look.Count, look.Count}};
  object.AddComponent<ParticleReplay>();
  return particles;
}

}  // namespace game
