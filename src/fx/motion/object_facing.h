#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"

namespace game {

/// Keeps its object upright, without any rotation.
class KeepUpright : public Behaviour {
 public:
  void Start() override { Straighten(); }
  void LateUpdate() override { Straighten(); }

 private:
  void Straighten() { GetTransform()->SetUp(Vector3::Up); }
};

/// Turns its object towards a camera, with a pivot between the object and its parent.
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

/// Turns its object towards the camera.
class LookAtCamera : public Behaviour {
 public:
  Ref<Transform> Target;  // null for the main camera
  bool YawOnly = false;
  FIELDS(Behaviour, Target, YawOnly)

  void Update() override;
};

}  // namespace game
