/*
 * Three behaviours read the particles or impacts of a ParticleSystem and build on them. Impacts
 * become marks that are emitted into a second system, at once or from a queue. Particles are moved
 * by changing a buffer and writing it back. Trail objects are paired with particles by random
 * seed. ReadParticles fills buffers that are kept between calls, so entries past the returned
 * count can be old and must not be used. Each behaviour looks up its system when it starts or is
 * enabled, and its other work needs that first.
 */
#include "fx/particles/particle_extras.h"

#include "fx/beams/noise_trail.h"
#include "platform/graphics/line_renderer.h"

namespace game {

REGISTER(ParticleCollisionDecals);
REGISTER(ParticleAttractor);
REGISTER(ParticleTrailSpawner);

/// A buffer that has room for all that the system can hold.
static int ReadParticles(const ParticleSystem& system, std::vector<Particle>& buffer) {
  // The limit alone can be too small if it was lowered while more particles exist. The buffer is
  // not shrunk here, so later calls can reuse its memory.
  const auto room = static_cast<std::size_t>(std::max(system.Main.MaxParticles, system.ParticleCount()));
  if (buffer.size() < room) buffer.resize(room);
  return system.GetParticles(buffer);
}

void ParticleCollisionDecals::OnEnable() {
  pending.clear();
  source = GetComponent<ParticleSystem>();
  // Reported here because HandleCollision and ProcessQueue use Target without a test.
  if (!Target) ThrowNullReference("system of the marks");
  if (UseQueue) InvokeRepeating(0, 0.1f, &ParticleCollisionDecals::ProcessQueue);
}
void ParticleCollisionDecals::OnDisable() {
  if (UseQueue) CancelInvoke(&ParticleCollisionDecals::ProcessQueue);
}

// With the queue, an object is noted once however many particles hit it, and ProcessQueue does the
// work later. Without it, marks are emitted within this call.
void ParticleCollisionDecals::OnParticleCollision(const Ref<GameObject>& other) {
  if (!UseQueue) return HandleCollision(other);
  if (std::find(pending.begin(), pending.end(), other) == pending.end()) pending.push_back(other);
}

void ParticleCollisionDecals::ProcessQueue() {
  // The marks are read before new ones are emitted, and cut to the returned count so that
  // IsTooNear compares with real particles only.
  if (UseQueue) marks.resize(static_cast<std::size_t>(ReadParticles(*Target, marks)));
  std::erase_if(pending, [](const Ref<GameObject>& object) { return !object; });
  for (const Ref<GameObject>& object : pending) HandleCollision(object);
}

bool ParticleCollisionDecals::IsTooNear(const Vector3& point) const {
  return std::any_of(marks.begin(), marks.end(),
                     [&](const Particle& mark) { return Vector3::Distance(mark.Position, point) < MinDistance; });
}

void ParticleCollisionDecals::HandleCollision(const Ref<GameObject>& other) {
  constexpr float fastest = 0.1f;  // square of the speed of impacts that leave marks
  for (const ParticleCollisionEvent& hit : GetCollisionEvents(source, other)) {
    // The angle between normal and up is the slope: a floor gives 0 and a wall 90, so with
    // MaxAngle 45 a wall gets no mark.
    if (Vector3::Angle(hit.Normal, Vector3::Up) > MaxAngle) continue;
    // The squared speed is compared, which avoids a root: 0.3 m/s gives 0.09 and can leave a mark,
    // 0.4 m/s gives 0.16 and can't. Without the queue, neither speed nor distance matters.
    if (UseQueue && (hit.Velocity.SqrMagnitude() > fastest || IsTooNear(hit.Intersection))) continue;
    // The mark faces into the surface, against the normal. A random roll replaces its own so that
    // marks differ, and the degrees become radians for the particle.
    const Vector3 angles = Quaternion::LookRotation(-hit.Normal).EulerAngles();
    const auto roll = static_cast<float>(Random::Range(0, 360));
    Target->Emit({.Position = hit.Intersection + hit.Normal * Offset,
                  .Rotation3D = Vector3(angles.X, angles.Y, roll) * Mathf::Deg2Rad},
                 1);
  }
}

// Particles in local space have positions relative to this transform, so the target must be
// converted before the two can be subtracted.
Vector3 ParticleAttractor::TargetPosition() const {
  switch (system->Main.SimulationSpace) {
    case SimulationSpace::Local:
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
  // Without FollowTargetMotion, 2 m/s and a frame of 0.02 s give a step of 0.04 m toward the
  // target. With it, the step also scales with the target's motion since the last frame: 0.5 m at
  // Speed 10 gives 0.1 m in the direction of that motion.
  const float step = Time::DeltaTime() * Speed * (FollowTargetMotion ? motion.Magnitude() : 1);
  for (int i = 0; i < count; ++i) {
    Vector3& position = buffer[static_cast<std::size_t>(i)].Position;
    position += (FollowTargetMotion ? motion : target - position).Normalized() * step;
  }
  // The buffer holds copies, so the new positions take effect only when they are written back.
  system->SetParticles(buffer, count);
  lastTargetPosition = target;
}

void ParticleTrailSpawner::Start() { system = GetComponent<ParticleSystem>(); }
void ParticleTrailSpawner::OnDisable() {
  DestroyAll();
  CancelInvoke(&ParticleTrailSpawner::PruneDestroyed);
}

// Trails move from live to seen as their particles turn up. What is left in live has lost its
// particle, and seen then becomes the new live.
void ParticleTrailSpawner::UpdateTrails() {
  Trails seen;
  const int count = ReadParticles(*system, buffer);
  for (int i = 0; i < count; ++i) {
    const Particle& particle = buffer[static_cast<std::size_t>(i)];
    auto known = live.find(particle.RandomSeed);
    if (known == live.end()) {
      seen[particle.RandomSeed] = CreateTrail(particle);
      continue;
    }
    // A trail that was destroyed is not carried over, so the next update finds no entry for the
    // seed and creates a new trail.
    if (known->second) {
      Follow(known->second, particle);
      seen[particle.RandomSeed] = known->second;
    }
    live.erase(known);
  }
  for (auto& [seed, trail] : live) {  // their particles are gone
    // The object is not destroyed here. It remains in all, where DestroyAll can still reach it.
    if (trail) trail->GetComponent<NoiseTrailLine>()->Active = false;
  }
  live = std::move(seen);
}

void ParticleTrailSpawner::Follow(const Ref<GameObject>& trail, const Particle& particle) const {
  LineRenderer& line = *trail->GetComponent<LineRenderer>();
  const Color color = particle.GetCurrentColor(system);
  line.StartColor = line.StartColor * color;
  line.EndColor = line.EndColor * color;
  const SimulationSpace space = system->Main.SimulationSpace;
  if (space == SimulationSpace::World) trail->GetTransform()->SetPosition(particle.Position);
  if (space == SimulationSpace::Local) {
    trail->GetTransform()->SetPosition(system->GetTransform()->TransformPoint(particle.Position));
  }
}

Ref<GameObject> ParticleTrailSpawner::CreateTrail(const Particle& particle) {
  Ref<GameObject> trail = Instantiate(TrailPrefab, GetTransform()->Position(), Quaternion::Identity);
  trail->GetTransform()->SetParent(GetTransform());
  trail->GetComponent<LineRenderer>()->WidthMultiplier *= particle.StartSize;
  all.push_back(trail);
  return trail;
}

void ParticleTrailSpawner::PruneDestroyed() {
  std::erase_if(live, [](const auto& entry) { return !entry.second; });
  std::erase_if(all, [](const Ref<GameObject>& trail) { return !trail; });
}
void ParticleTrailSpawner::DestroyAll() {
  for (const Ref<GameObject>& trail : all) Destroy(trail);
  all.clear();
}

}  // namespace game
