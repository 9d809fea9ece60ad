/*
 * Declares stateless helpers for emitting single particles and for switching the emission of
 * particle systems.
 */
#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

struct ParticleEmitUtil {
  static std::uint32_t NewSeed();

  /// Emits exactly this particle, even if the system is full.
  static void EmitParticle(const Ref<ParticleSystem>& system, const Particle& particle);
  // Takes the parameters as they are, with angles in radians, and leaves the system's particle
  // limit unchanged afterwards.
  static void EmitOne(const Ref<ParticleSystem>& system, const EmitParams& params);

  static void EnableEmission(const Ref<ParticleSystem>& system);
  static void EnableEmissionAll(const std::vector<Ref<ParticleSystem>>& systems);
  static void DisableEmission(const Ref<ParticleSystem>& system);
  static void DisableEmissionAll(const std::vector<Ref<ParticleSystem>>& systems);
};

}  // namespace game
