#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Reads the particles of a system into a buffer, which gets room for all that the system can hold. Gives their number.
inline int ReadParticles(const ParticleSystem& system, std::vector<Particle>& buffer) {
  const auto room = static_cast<std::size_t>(std::max(system.Main.MaxParticles, system.ParticleCount()));
  if (buffer.size() < room) buffer.resize(room);
  return system.GetParticles(buffer);
}

}  // namespace game
