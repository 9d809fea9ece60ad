#pragma once

#include "framework/component.h"
#include "platform/graphics/particles.h"

namespace game {

// On weapons: particles that fly with the shot and end where it hits. The prefabs are later replaced by their copies at
// the muzzle. Times are in seconds.

/// For weapons with a SpreadPattern: one tracer for each pellet, and a spark where it hits.
class TracerSparkSettings : public Behaviour, public IComponent {
 public:
  Ref<ParticleSystem> TracerParticles, SparkParticles;
  float SparkLifetimeMin = 0.25f, SparkLifetimeMax = 0.5f;
  float SparkSpeed = 0.05f;  // m/s
  FIELDS(Behaviour, TracerParticles, SparkParticles, SparkLifetimeMin, SparkLifetimeMax, SparkSpeed)
};

/// One tracer for each shot. Its speed increases if it would need more than `MaxTracerLifetime`.
class SingleTracerSettings : public Behaviour, public IComponent {
 public:
  Ref<ParticleSystem> TracerParticles;
  float MaxTracerLifetime = 0.2f;
  FIELDS(Behaviour, TracerParticles, MaxTracerLifetime)
};

}  // namespace game
