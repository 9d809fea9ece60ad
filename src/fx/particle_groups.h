#pragma once

#include "framework/component.h"
#include "platform/graphics/particles.h"

namespace game {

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

struct ParticleEmitUtil {
  static std::uint32_t NewSeed();

  /// The same particle, also when the system is full.
  static void EmitParticle(const Ref<ParticleSystem>& system, const Particle& particle);
  static void EmitOne(const Ref<ParticleSystem>& system, const EmitParams& params);

  static void EnableEmission(const Ref<ParticleSystem>& system);
  static void EnableEmissionAll(const std::vector<Ref<ParticleSystem>>& systems);
  static void DisableEmission(const Ref<ParticleSystem>& system);
  static void DisableEmissionAll(const std::vector<Ref<ParticleSystem>>& systems);
};

}  // namespace game
