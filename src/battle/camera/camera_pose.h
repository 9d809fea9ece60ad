#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// Whoever moves a camera writes where it belongs into `CameraTargetPose`, then sends it a `CameraPoseRequest`.

struct CameraPose {
  Vector3 Position;
  Quaternion Rotation;
  RECORD(Position, Rotation)

  friend bool operator==(const CameraPose&, const CameraPose&) = default;  // nearly the same
  bool Equals(const CameraPose& other) const {
    return Position.Equals(other.Position) && Rotation.Equals(other.Rotation);
  }
};

struct CameraTargetPose : PlainComponent {
  CameraPose Pose;
  FIELDS(PlainComponent, Pose)
};

/// Moves the camera a part of the way; without a time it jumps there.
struct CameraPoseRequest : EcsEvent {
  std::optional<float> PositionSpeed, RotationSpeed;  // shares of the way per second; absent: those of the last request
  std::optional<float> DeltaTime;

  static CameraPoseRequest& Shared();  // the one for everybody, emptied
  CameraPoseRequest& Follow(float positionSpeed, float rotationSpeed, float deltaTime) {
    PositionSpeed = positionSpeed;
    RotationSpeed = rotationSpeed;
    DeltaTime = deltaTime;
    return *this;
  }
};
/// The last speeds that were asked for.
struct CameraPoseSpeeds : PlainComponent {
  float PositionSpeed = 1, RotationSpeed = 1;
  FIELDS(PlainComponent, PositionSpeed, RotationSpeed)
};

struct TransformComponent : PlainComponent {
  Ref<platform::Transform> Transform;
  FIELDS(PlainComponent, Transform)
};
/// Its object was moved; perhaps not for the last time in this frame.
struct TransformUpdatedEvent : EcsEvent {};

/// Long frames do not make this object jump.
struct SmoothedTransform : PlainComponent {
  bool Enabled = false;
  Ref<Transform> Target;
  FIELDS(PlainComponent, Enabled, Target)
};

/// To the camera, in place of the frame's move: what it watches was put somewhere else.
struct CameraSnapEvent : EcsEvent {
  float DeltaTime = 0;
};

}  // namespace game
