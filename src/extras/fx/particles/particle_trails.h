#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Adds a trail to each particle: a prefab with a LineRenderer and a NoiseTrailLine.
class ParticleTrailSpawner : public Behaviour {
 public:
  Ref<GameObject> TrailPrefab;
  FIELDS(Behaviour, TrailPrefab)

  void Start() override;
  void OnEnable() override { InvokeRepeating(1, 1, &ParticleTrailSpawner::PruneDestroyed); }
  void OnDisable() override;
  void Update() override { UpdateTrails(); }
  void UpdateTrails();
  void PruneDestroyed();
  void DestroyAll();

 private:
  using Trails = std::unordered_map<std::uint32_t, Ref<GameObject>>;  // by the random seed of the particle
  void Follow(const Ref<GameObject>& trail, const Particle& particle) const;
  Ref<GameObject> CreateTrail(const Particle& particle);

  Ref<ParticleSystem> system;
  std::vector<Particle> buffer;
  Trails live;
  std::vector<Ref<GameObject>> all;
};

}  // namespace game
