#pragma once

#include "battle/camera/camera_pose.h"

namespace game {

/// A new target for the camera. Each kind uses only its own fields.
struct CameraCommand {
  enum class Kinds { Follow, Orbit, Pose };

  Ref<GameObject> Target;  // object to follow or to orbit
  Kinds Kind = Kinds::Follow;
  CameraPose Pose;
  float Zoom = 0, OffsetNormalized = 0;  // of the follow camera
  float Distance = 0;                    // of the orbit camera
  Quaternion Rotation;

  static CameraCommand Follow(const Ref<GameObject>& target, float zoom, float offsetNormalized) {
    return {.Target = target, .Zoom = zoom, .OffsetNormalized = offsetNormalized};
  }
  static CameraCommand Orbit(const Ref<GameObject>& target, float distance, const Quaternion& rotation) {
    return {.Target = target, .Kind = Kinds::Orbit, .Distance = distance, .Rotation = rotation};
  }
  static CameraCommand AtTransform(const Transform& place) {
    return {.Kind = Kinds::Pose, .Pose = {place.Position(), place.Rotation()}};
  }
};

}  // namespace game
