#pragma once

#include "framework/framework.h"
#include "platform/graphics/particles.h"

namespace game {

/// Lets another particle system emit a mark where its own particles hit a sufficiently flat surface.
class ParticleCollisionDecals : public Behaviour, public ParticleListener {
 public:
  Ref<ParticleSystem> Target;
  bool UseQueue = false;     // only marks slow impacts, ten times per second, and not close to other marks
  float MaxAngle = 45;       // steepest slope of the surface, in degrees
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
  std::vector<Particle> marks;  // existing marks, while the queue is processed
  std::vector<Ref<GameObject>> pending;
};

}  // namespace game
