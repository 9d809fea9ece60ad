#pragma once

#include "framework/component.h"
#include "platform/graphics/particles.h"

namespace game {

/// Lets animations and buttons start particles.
class ParticleEffect : public Behaviour {
 public:
  Ref<ParticleSystem> Particles;
  FIELDS(Behaviour, Particles)

  void Play() { Particles->Play(); }
};

/// Particle systems of one entity that start and stop together: on a weapon while it fires, on a vehicle while it can
/// drive. The components below select other times.
class ParticleGroup : public Behaviour, public IComponent {
 public:
  std::vector<Ref<ParticleSystem>> Particles;
  FIELDS(Behaviour, Particles)

  void PlayAll();
  void StopAll();  // existing particles continue
};

struct WreckParticles : Behaviour, IComponent {};    // while the vehicle is destroyed
struct GhostParticles : Behaviour, IComponent {};    // while other vehicles can drive through it
struct ChargedParticles : Behaviour, IComponent {};  // while a weapon of the vehicle holds a charged shot

/// Lets animations and buttons stop the emission of particles.
class ParticleStopper : public Behaviour {
 public:
  Ref<ParticleSystem> Particles;
  FIELDS(Behaviour, Particles)
  void StopParticles() { Particles->Stop(); }
};

}  // namespace game
