#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// To move a camera, set its `CameraTargetPose`, then send it a `CameraPoseRequest`.

struct CameraPose {
  Vector3 Position;
  Quaternion Rotation;
  RECORD(Position, Rotation)

  friend bool operator==(const CameraPose&, const CameraPose&) = default;  // approximately equal
  bool Equals(const CameraPose& other) const {
    return Position.Equals(other.Position) && Rotation.Equals(other.Rotation);
  }
};

struct CameraTargetPose : PlainComponent {
  CameraPose Pose;
  FIELDS(PlainComponent, Pose)
};

/// To the camera: moves it a part of the way to its target pose. Without `DeltaTime`, the camera jumps there.
struct CameraPoseRequest : EcsEvent {
  std::optional<float> PositionSpeed, RotationSpeed;  // shares of the way per second; null: as in the last request
  std::optional<float> DeltaTime;

  static CameraPoseRequest& Shared();  // returns a single shared request, after clearing it
  CameraPoseRequest& Follow(float positionSpeed, float rotationSpeed, float deltaTime) {
    PositionSpeed = positionSpeed;
    RotationSpeed = rotationSpeed;
    DeltaTime = deltaTime;
    return *this;
  }
};
/// The speeds of the last request.
struct CameraPoseSpeeds : PlainComponent {
  float PositionSpeed = 1, RotationSpeed = 1;
  FIELDS(PlainComponent, PositionSpeed, RotationSpeed)
};

struct TransformComponent : PlainComponent {
  Ref<platform::Transform> Transform;
  FIELDS(PlainComponent, Transform)
};
/// To a camera that was moved. Can be sent several times in the same frame.
struct TransformUpdatedEvent : EcsEvent {};

/// On an object that must not jump after a long frame.
struct SmoothedTransform : PlainComponent {
  bool Enabled = false;
  Ref<Transform> Target;
  FIELDS(PlainComponent, Enabled, Target)
};

/// To the camera, when its vehicle was moved to another place. Replaces the usual movement of the camera in this frame.
struct CameraSnapEvent : EcsEvent {
  float DeltaTime = 0;
};

}  // namespace game
