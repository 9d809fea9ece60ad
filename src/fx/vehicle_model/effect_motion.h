#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/particles.h"

namespace game {

/// Keeps its object turned to a camera, by a pivot between the object and its parent.
class CameraFacingPivot : public Behaviour {
 public:
  Ref<Camera> LookCamera;
  bool FaceCamera = false;
  bool UseMainCamera = true;
  FIELDS(Behaviour, LookCamera, FaceCamera, UseMainCamera)

  Ref<GameObject> Pivot;

  void Start() override;
  void Update() override;
};

/// Destroys its object, or all that it belongs to, after a while.
class TimedSelfDestroy : public Behaviour {
 public:
  float Delay = 1.5f;  // seconds
  bool DestroyRoot = false;
  FIELDS(Behaviour, Delay, DestroyRoot)
  void Start() override;
};

/// Turns its object at random whenever it appears, in whole degrees.
class RandomTurn : public Behaviour {
 public:
  Vector3 Axis = Vector3::Up;
  FIELDS(Behaviour, Axis)
  bool Started = false;

  void Start() override;
  void OnEnable() override;

 private:
  void Turn();
};

/// Rocks its object.
class SineWobble : public Behaviour {
 public:
  bool WobbleOn = true;
  int TicksPerSecond = 30;
  int AmplitudeX = 100, AmplitudeY = 200, AmplitudeZ = 300;  // degrees/s
  FIELDS(Behaviour, WobbleOn, TicksPerSecond, AmplitudeX, AmplitudeY, AmplitudeZ)

  Vector3 Phase;

  void Start() override;
  void OnEnable() override { StartCoroutine(Wobble()); }
  void OnDisable() override { StopAllCoroutines(); }

 private:
  Routine Wobble();
};

/// Its particles move with a target, one frame late.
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

/// Draws its object a little later than others with the same material would be.
class RenderQueueOffset : public Behaviour {
 public:
  int QueueOffset = 1;
  FIELDS(Behaviour, QueueOffset)
  void Start() override;
  void AddToProjector();
};

}  // namespace game
