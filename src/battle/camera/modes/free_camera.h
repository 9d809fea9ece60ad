#pragma once

#include "battle/camera/camera_pose.h"

namespace game {

struct FreeCameraSettings : PlainComponent {
  bool LevelMove = false;  // moves over the ground instead of along its own axes
  float BoostFactor = 4;
  float SlowFactor = 0.5f;  // of turning too
  float MoveSpeed = 13;     // m/s
  float PositionSpeed = 5;
  float PitchRate = 140, YawRate = 140;  // degrees/s
  float RotationSpeed = 5;
  float MinPitch = -86, MaxPitch = 86;  // degrees
  CameraPose Pose;                      // where it is flown to; the camera follows
  FIELDS(PlainComponent, LevelMove, BoostFactor, SlowFactor, MoveSpeed, PositionSpeed, PitchRate, YawRate,
         RotationSpeed, MinPitch, MaxPitch, Pose)
};

struct FreeCamera {
  static constexpr float Clearance = 2;  // metres from walls and ground
  /// The end of a move, which slides along what it meets.
  static Vector3 ResolveMove(const Vector3& from, Vector3 to);
};

}  // namespace game
