#pragma once

#include "battle/camera/camera_pose.h"

namespace game {

struct FreeCameraSettings : PlainComponent {
  bool LevelMove = false;  // moves horizontally instead of in the viewing direction
  float BoostFactor = 4;
  float SlowFactor = 0.5f;  // applies to turning, too
  float MoveSpeed = 13;     // m/s
  float PositionSpeed = 5;
  float PitchRate = 140, YawRate = 140;  // degrees/s
  float RotationSpeed = 5;
  float MinPitch = -86, MaxPitch = 86;  // degrees
  CameraPose Pose;                      // changed by the input; the camera follows with a delay
  FIELDS(PlainComponent, LevelMove, BoostFactor, SlowFactor, MoveSpeed, PositionSpeed, PitchRate, YawRate,
         RotationSpeed, MinPitch, MaxPitch, Pose)
};

struct FreeCamera {
  static constexpr float Clearance = 2;  // metres from walls and ground
  /// Returns the end of a move, which slides along obstacles.
  static Vector3 ResolveMove(const Vector3& from, Vector3 to);
};

}  // namespace game
