#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Moves the particles with a target, one frame late.
class ParticleFollow : public Behaviour {
 public:
  static constexpr int MaximumParticles = 1000;
  Ref<Transform> FollowTarget;
  FIELDS(Behaviour, FollowTarget)

  Ref<ParticleSystem> Particles;
  Vector3 LastPosition, Delta;

  void Start() override;
  void LateUpdate() override;

 private:
  std::vector<Particle> buffer;
};

/// Attracts the particles to a target, or moves them with it.
class ParticleAttractor : public Behaviour {
 public:
  Ref<Transform> Target;
  float Speed = 1;  // m/s
  bool FollowTargetMotion = false;
  FIELDS(Behaviour, Target, Speed, FollowTargetMotion)

  void Start() override { system = GetComponent<ParticleSystem>(); }
  void LateUpdate() override;

 private:
  Vector3 TargetPosition() const;  // in the space of the particles

  Ref<ParticleSystem> system;
  std::vector<Particle> buffer;
  Vector3 lastTargetPosition;
};

}  // namespace game
