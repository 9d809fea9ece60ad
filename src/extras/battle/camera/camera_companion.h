#pragma once

#include "framework/component.h"

namespace game {

/// On the scene's camera: moves another object together with the camera.
class CameraCompanion : public Behaviour, public IComponent {
 public:
  Ref<platform::Transform> Transform;
  FIELDS(Behaviour, Transform)
};
/// On a camera with a companion: the pose of the camera in the last frame.
struct TrackedCameraPose : PlainComponent {
  Vector3 Position;
  Quaternion Rotation;
};

}  // namespace game
