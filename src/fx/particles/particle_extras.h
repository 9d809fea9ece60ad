#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Where its particles hit something flat enough, another system gets a mark that lies on the surface.
class ParticleCollisionDecals : public Behaviour, public ParticleListener {
 public:
  Ref<ParticleSystem> Target;
  bool UseQueue = false;     // marks only slow impacts, ten times a second, and none beside another
  float MaxAngle = 45;       // degrees, of the surface
  float MinDistance = 0.1f;  // metres between marks
  float Offset = 0.03f;      // metres above the surface
  FIELDS(Behaviour, Target, UseQueue, MaxAngle, MinDistance, Offset)

  void OnEnable() override;
  void OnDisable() override;
  void OnParticleCollision(const Ref<GameObject>& other) override;
  void ProcessQueue();
  void HandleCollision(const Ref<GameObject>& other);

 private:
  bool IsTooNear(const Vector3& point) const;

  Ref<ParticleSystem> source;
  std::vector<Particle> marks;  // that are there, while the queue is worked off
  std::vector<Ref<GameObject>> pending;
};

/// Draws its particles to a target; or lets them move as the target does.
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

/// Gives each particle a trail: a prefab with a LineRenderer and a NoiseTrailLine.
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
  using Trails = std::unordered_map<std::uint32_t, Ref<GameObject>>;  // by the seeds of their particles
  void Follow(const Ref<GameObject>& trail, const Particle& particle) const;
  Ref<GameObject> CreateTrail(const Particle& particle);

  Ref<ParticleSystem> system;
  std::vector<Particle> buffer;
  Trails live;
  std::vector<Ref<GameObject>> all;
};

}  // namespace game
