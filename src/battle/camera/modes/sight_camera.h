#pragma once

#include "framework/component.h"

namespace game {

/// Settings for the view from the gun. The game does not use them.
class SightViewSettings : public Behaviour {
 public:
  float FirstValue = 40, SecondValue = 23, ThirdValue = 30;
  FIELDS(Behaviour, FirstValue, SecondValue, ThirdValue)
};

/// The earlier pose of an entity's object.
struct SavedPose : PlainComponent {
  Vector3 Position;
  Quaternion Rotation;
  FIELDS(PlainComponent, Position, Rotation)

  SavedPose() = default;
  SavedPose(const Vector3& position, const Quaternion& rotation) : Position(position), Rotation(rotation) {}
};
/// The camera's pose before the sight was raised, relative to a gun that points along the Z axis.
struct SightSavedPose : SavedPose {
  float FieldOfView = 0;  // degrees
  FIELDS(SavedPose, FieldOfView)

  // Ends the sight without moving the camera, because another system moves it from now on.
  static void End(IEntity& camera);
};

}  // namespace game
