/*
 * Gives each particle its own trail object and matches the two by the particle's random seed. Each
 * update reads the particles, creates trails for new seeds, lets known trails follow, and
 * deactivates the line component of trails whose particles are gone. A second list also holds the
 * trails that have left the map, so DestroyAll can still reach them. A repeated call drops
 * destroyed trails from both.
 */
#include "extras/fx/particles/particle_trails.h"

#include "extras/fx/beams/noise_trail.h"
#include "extras/fx/particles/particle_buffer.h"
#include "platform/graphics/line_renderer.h"

namespace game {

REGISTER(ParticleTrailSpawner);

void ParticleTrailSpawner::Start() { system = GetComponent<ParticleSystem>(); }
void ParticleTrailSpawner::OnDisable() {
  DestroyAll();
  CancelInvoke(&ParticleTrailSpawner::PruneDestroyed);
}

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
    // The seed of a destroyed trail is not carried over, so the next update creates a new trail if
    // the particle still exists.
    if (known->second) {
      Follow(known->second, particle);
      seen[particle.RandomSeed] = known->second;
    }
    // Whatever stays in the map after the loop counts as a trail without a particle, so each match
    // must be taken out.
    live.erase(known);
  }
  for (auto& [seed, trail] : live) {  // the particles of these trails no longer exist
    if (trail) trail->GetComponent<NoiseTrailLine>()->Active = false;
  }
  live = std::move(seen);
}

void ParticleTrailSpawner::Follow(const Ref<GameObject>& trail, const Particle& particle) const {
  LineRenderer& line = *trail->GetComponent<LineRenderer>();
  const Color color = particle.GetCurrentColor(system);
  line.StartColor = line.StartColor * color;
  line.EndColor = line.EndColor * color;
  // Both cases set a world position; a local particle position is first transformed by the
  // system's object. In other spaces the trail is not moved.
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
