#pragma once

#include "framework/component.h"
#include "platform/graphics/particles.h"

namespace game {

/// Starts particles, for animations and buttons.
class ParticleEffect : public Behaviour {
 public:
  Ref<ParticleSystem> Particles;
  FIELDS(Behaviour, Particles)

  void Play() { Particles->Play(); }
};

/// Particle systems of one entity that start and stop together: on a weapon while it fires, on a vehicle while it can
/// drive. With one of the components below it has another moment.
class ParticleGroup : public Behaviour, public IComponent {
 public:
  std::vector<Ref<ParticleSystem>> Particles;
  FIELDS(Behaviour, Particles)

  void PlayAll();
  void StopAll();  // what flies goes on
};

struct WreckParticles : Behaviour, IComponent {};    // while the vehicle is destroyed
struct GhostParticles : Behaviour, IComponent {};    // while it touches nobody yet
struct ChargedParticles : Behaviour, IComponent {};  // while a weapon of the vehicle is held ready for its shot

/// Lets particles die out, for animations and buttons.
class ParticleStopper : public Behaviour {
 public:
  Ref<ParticleSystem> Particles;
  FIELDS(Behaviour, Particles)
  void StopParticles() { Particles->Stop(); }
};

}  // namespace game
