#pragma once

#include "battle/camera/camera_pose.h"

namespace game {

/// Lengths are in metres, angles in degrees.
struct OrbitCameraConfig {
  static constexpr float MinPitch = -30, MaxPitch = 80;
  static constexpr float Clearance = -2;  // negative: places the camera 2 m behind the calculated point
  static constexpr float Lift = 2;        // raises the camera near the target; 0 at MaxDistance
  static constexpr float MaxDistance = 50, MinDistance = 5, DefaultDistance = 10;
  static constexpr float PitchRate = 120, YawRate = 240;  // per second and unit of the mouse
  static constexpr float SlowFactor = 0.3f;
  static constexpr float PositionSpeed = 8, RotationSpeed = 8;
};

struct OrbitCameraState : PlainComponent {
  float Distance = OrbitCameraConfig::DefaultDistance;
  Quaternion Rotation;  // viewing direction of the camera
  FIELDS(PlainComponent, Distance, Rotation)
};

struct CameraOrbitMath {
  static Vector3 ClampAngles(const Vector3& angles, float minPitch = OrbitCameraConfig::MinPitch,
                             float maxPitch = OrbitCameraConfig::MaxPitch);  // the result has no roll
  static CameraPose OrbitPose(const Transform& target, float distance, const Quaternion& rotation);
  static Vector3 ResolveObstruction(const Vector3& target, Vector3 wanted, float reference);
};

}  // namespace game
