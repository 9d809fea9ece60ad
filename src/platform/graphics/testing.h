#pragma once

// State of this folder that tests can set and read, in addition to DrawLog and members of the classes.

#include <vector>

#include "platform/graphics/particles.h"

namespace platform {

int OpenTemporaries();  // number of temporary render textures that were not released yet

/// Informs the listeners on both objects of a collision between particles of the system and the other object.
void HitWithParticles(const Ref<ParticleSystem>& system, const Ref<GameObject>& other,
                      std::vector<ParticleCollisionEvent> events);

struct EmittedParticle {
  Ref<ParticleSystem> System;
  platform::Particle Particle;
};
std::vector<EmittedParticle>& EmittedParticles();  // of this run, in order

}  // namespace platform
