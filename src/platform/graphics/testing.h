#pragma once

// What tests can set and read in graphics, beside DrawLog and the members of the classes.

#include <vector>

#include "platform/graphics/particles.h"

namespace platform {

int OpenTemporaries();  // temporary render textures that wait for their release

/// Tells the listeners on both objects that particles of the system hit the other one.
void HitWithParticles(const Ref<ParticleSystem>& system, const Ref<GameObject>& other,
                      std::vector<ParticleCollisionEvent> events);

struct EmittedParticle {
  Ref<ParticleSystem> System;
  platform::Particle Particle;
};
std::vector<EmittedParticle>& EmittedParticles();  // of this run, in order

}  // namespace platform
