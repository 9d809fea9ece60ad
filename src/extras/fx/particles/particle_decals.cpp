/*
 * Makes the Target system emit marks at the collision points of the object's own particles. A
 * collision is handled at once or, with UseQueue, through the repeated ProcessQueue. Both ways end
 * in HandleCollision, which checks the slope and, with the queue, also the speed and the distance
 * to existing marks.
 */
#include "extras/fx/particles/particle_decals.h"

#include "extras/fx/particles/particle_buffer.h"

namespace game {

REGISTER(ParticleCollisionDecals);

void ParticleCollisionDecals::OnEnable() {
  pending.clear();
  source = GetComponent<ParticleSystem>();
  if (!Target) ThrowNullReference("particle system of the marks");
  if (UseQueue) InvokeRepeating(0, 0.1f, &ParticleCollisionDecals::ProcessQueue);
}
void ParticleCollisionDecals::OnDisable() {
  if (UseQueue) CancelInvoke(&ParticleCollisionDecals::ProcessQueue);
}

void ParticleCollisionDecals::OnParticleCollision(const Ref<GameObject>& other) {
  if (!UseQueue) return HandleCollision(other);
  // An object hit by several particles is listed once, because HandleCollision goes through all
  // its collision events.
  if (std::find(pending.begin(), pending.end(), other) == pending.end()) pending.push_back(other);
}

void ParticleCollisionDecals::ProcessQueue() {
  // Cuts the buffer to the number of particles read, so that IsTooNear does not compare with
  // unused entries.
  if (UseQueue) marks.resize(static_cast<std::size_t>(ReadParticles(*Target, marks)));
  std::erase_if(pending, [](const Ref<GameObject>& object) { return !object; });
  for (const Ref<GameObject>& object : pending) HandleCollision(object);
}

bool ParticleCollisionDecals::IsTooNear(const Vector3& point) const {
  return std::any_of(marks.begin(), marks.end(),
                     [&](const Particle& mark) { return Vector3::Distance(mark.Position, point) < MinDistance; });
}

void ParticleCollisionDecals::HandleCollision(const Ref<GameObject>& other) {
  // The root of 0.1 is about 0.32, so a speed of 0.3 passes and 0.4 does not.
  constexpr float fastest = 0.1f;  // squared speed; faster impacts leave no marks
  for (const ParticleCollisionEvent& hit : GetCollisionEvents(source, other)) {
    if (Vector3::Angle(hit.Normal, Vector3::Up) > MaxAngle) continue;
    if (UseQueue && (hit.Velocity.SqrMagnitude() > fastest || IsTooNear(hit.Intersection))) continue;
    // The mark faces into the surface, and the random roll turns it around that axis.
    const Vector3 angles = Quaternion::LookRotation(-hit.Normal).EulerAngles();
    const auto roll = static_cast<float>(Random::Range(0, 360));
    Target->Emit({.Position = hit.Intersection + hit.Normal * Offset,
                  .Rotation3D = Vector3(angles.X, angles.Y, roll) * Mathf::Deg2Rad},
                 1);
  }
}

}  // namespace game
