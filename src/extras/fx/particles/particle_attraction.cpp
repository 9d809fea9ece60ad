/*
 * Moves particles by reading them into a buffer, changing their positions and writing them back in
 * LateUpdate. ParticleFollow adds the last measured movement of its target, while
 * ParticleAttractor takes a step toward the target or along its motion.
 */
#include "extras/fx/particles/particle_attraction.h"

#include "extras/fx/particles/particle_buffer.h"

namespace game {

REGISTER(ParticleAttractor);

void ParticleFollow::Start() {
  Particles = GetComponent<ParticleSystem>();
  LastPosition = FollowTarget->Position();
}
void ParticleFollow::LateUpdate() {
  buffer.resize(Particles->ParticleCount());
  int count = Particles->GetParticles(buffer);
  // Of 1500 particles, the first 1000 move and the others are written back unchanged.
  for (int i = 0; i < std::min(count, MaximumParticles); ++i) buffer[i].Position += Delta;
  Particles->SetParticles(buffer, count);
  Vector3 position = FollowTarget->Position();
  Delta = position - LastPosition;
  LastPosition = position;
}

Vector3 ParticleAttractor::TargetPosition() const {
  switch (system->Main.SimulationSpace) {
    case SimulationSpace::Local:
      // In local space, particle positions are relative to the system's object, so the target must
      // be converted before the two are subtracted.
      return GetTransform()->InverseTransformPoint(Target->Position());
    case SimulationSpace::World:
      return Target->Position();
    default:
      return {};
  }
}

void ParticleAttractor::LateUpdate() {
  const int count = ReadParticles(*system, buffer);
  const Vector3 target = TargetPosition(), motion = target - lastTargetPosition;
  const float step = Time::DeltaTime() * Speed * (FollowTargetMotion ? motion.Magnitude() : 1);
  for (int i = 0; i < count; ++i) {
    Vector3& position = buffer[static_cast<std::size_t>(i)].Position;
    position += (FollowTargetMotion ? motion : target - position).Normalized() * step;
  }
  system->SetParticles(buffer, count);
  lastTargetPosition = target;
}

}  // namespace game
