#pragma once

#include "framework/framework.h"
#include "platform/graphics/camera.h"

namespace game {

/// Its object never leans or turns.
class KeepUpright : public Behaviour {
 public:
  void Start() override { Straighten(); }
  void LateUpdate() override { Straighten(); }

 private:
  void Straighten() { GetTransform()->SetUp(Vector3::Up); }
};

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

/// Turns its object to the camera.
class LookAtCamera : public Behaviour {
 public:
  Ref<Transform> Target;  // none: the main camera
  bool YawOnly = false;
  FIELDS(Behaviour, Target, YawOnly)

  void Update() override;
};

}  // namespace game
