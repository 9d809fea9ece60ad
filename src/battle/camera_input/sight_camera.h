#pragma once

#include "framework/component.h"

namespace game {

/// The camera as it was when the sight came up.
struct SightSavedPose : PlainComponent {
  Vector3 Position;
  Quaternion Rotation;
  float FieldOfView = 0;  // degrees
};

/// On a camera: carries this object along.
struct CameraCompanion : PlainComponent {
  Ref<platform::Transform> Transform;
  FIELDS(PlainComponent, Transform)
};
struct TrackedCameraPose : PlainComponent {
  Vector3 Position;
  Quaternion Rotation;
};

}  // namespace game
