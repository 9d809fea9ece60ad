/*
 * Emits single particles with all their values given, and switches the continuous emission of
 * systems on and off. EmitParticle converts a particle to emit parameters and hands them to
 * EmitOne, which lifts the system's limit for the moment of the call.
 */
#include "battle/world/effects/particle_emission.h"

namespace game {

std::uint32_t ParticleEmitUtil::NewSeed() {
  // The product needs 64 bits: a random value of 1 gives 4294967296, which does not fit into 32
  // bits and wraps to 0 in the outer cast. A value of 0.5 gives 2147483648.
  return static_cast<std::uint32_t>(static_cast<std::uint64_t>(Random::Value() * 4294967296.0));
}

void ParticleEmitUtil::EmitParticle(const Ref<ParticleSystem>& system, const Particle& particle) {
  EmitOne(system, {.Position = particle.Position,
                   .Velocity = particle.Velocity,
                   .StartLifetime = particle.StartLifetime,
                   .StartSize = particle.StartSize,
                   .Rotation3D = Vector3(0, 0, particle.Rotation3D.Z * Mathf::Deg2Rad),
                   .AngularVelocity3D = Vector3(0, 0, particle.AngularVelocity3D.Z * Mathf::Deg2Rad),
                   .AxisOfRotation = particle.AxisOfRotation,
                   .StartColor = particle.StartColor,
                   .RandomSeed = particle.RandomSeed});
}

void ParticleEmitUtil::EmitOne(const Ref<ParticleSystem>& system, const EmitParams& params) {
  const int limit = system->Main.MaxParticles;
  // The system can already have more particles than its limit.
  system->Main.MaxParticles = std::max(limit, system->ParticleCount() + 1);
  system->Emit(params, 1);
  system->Main.MaxParticles = limit;
}

void ParticleEmitUtil::EnableEmission(const Ref<ParticleSystem>& system) {
  system->Emission.Enabled = true;
  Debug::Log("Emission on: " + system->Name());
}
void ParticleEmitUtil::EnableEmissionAll(const std::vector<Ref<ParticleSystem>>& systems) {
  for (const Ref<ParticleSystem>& system : systems) EnableEmission(system);
}
void ParticleEmitUtil::DisableEmission(const Ref<ParticleSystem>& system) {
  system->Emission.Enabled = false;
  Debug::Log("Emission off: " + system->Name());
}
void ParticleEmitUtil::DisableEmissionAll(const std::vector<Ref<ParticleSystem>>& systems) {
  for (const Ref<ParticleSystem>& system : systems) DisableEmission(system);
}

}  // namespace game
