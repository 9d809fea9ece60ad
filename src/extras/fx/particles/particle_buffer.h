#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Reads the particles of a system into a buffer, and returns their number. Enlarges the buffer to the system's
/// maximum.
inline int ReadParticles(const ParticleSystem& system, std::vector<Particle>& buffer) {
  const auto room = static_cast<std::size_t>(std::max(system.Main.MaxParticles, system.ParticleCount()));
  if (buffer.size() < room) buffer.resize(room);
  return system.GetParticles(buffer);
}

}  // namespace game
