#pragma once

#include "framework/component.h"

namespace game {

/// Tuning of the view from the gun.
class SightViewSettings : public Behaviour {
 public:
  float FirstValue = 40, SecondValue = 23, ThirdValue = 30;
  FIELDS(Behaviour, FirstValue, SecondValue, ThirdValue)
};

/// Where an entity's object was.
struct SavedPose : PlainComponent {
  Vector3 Position;
  Quaternion Rotation;
  FIELDS(PlainComponent, Position, Rotation)

  SavedPose() = default;
  SavedPose(const Vector3& position, const Quaternion& rotation) : Position(position), Rotation(rotation) {}
};
/// The camera as it was when the sight came up, beside a gun that looks along Z.
struct SightSavedPose : SavedPose {
  float FieldOfView = 0;  // degrees
  FIELDS(SavedPose, FieldOfView)

  static void End(IEntity& camera);  // somebody else places it from now on: the sight gives back its view only
};

/// On the scene's camera: carries this object along.
class CameraCompanion : public Behaviour, public IComponent {
 public:
  Ref<platform::Transform> Transform;
  FIELDS(Behaviour, Transform)
};
struct TrackedCameraPose : PlainComponent {
  Vector3 Position;
  Quaternion Rotation;
};

}  // namespace game
