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

}  // namespace game
