#pragma once

#include "battle/camera/camera_pose.h"
#include "platform/core/geometry.h"

namespace game {

class FollowZoomCurve;

/// The current movement of a follow camera.
struct FollowCameraState {
  float DistanceRatio = 0;  // distance from the pivot, as a share of the distance without obstacles
  float CatchUpSpeed = 0;   // m/s
  float PitchSpeed = 0;     // radians/s
  float YawSpeed = 0;
  bool UseObstructionPitch = true;  // adapts the pitch when an obstacle pushes the camera forwards
  float HeldTime = 0;               // seconds for which a wall has held the camera back
};

struct FollowCameraSettings : PlainComponent {
  float ZoomSpeed = 0.5f;      // change per second while a key is held
  float RollReturnSpeed = 60;  // degrees/s
  FIELDS(PlainComponent, ZoomSpeed, RollReturnSpeed)
  FollowCameraState State;
};
struct FollowCameraInput : PlainComponent {
  float YawOffset = 0;    // degrees from the target's heading
  float OffsetInput = 0;  // movement up and down in this frame
  FIELDS(PlainComponent, YawOffset, OffsetInput)
};
/// Moves the point that the camera turns around, in the camera's own space. `FollowInputSystem` sets the offset, so
/// that the camera looks ahead of a moving vehicle.
struct FollowOffset : PlainComponent {
  Vector3 Offset;
  FIELDS(PlainComponent, Offset)
};

/// What the follow camera needs to know about its vehicle.
struct FollowedVehicle {
  Ref<Transform> Target;  // turns with the gun; its parent is the mount of the turret
  Bounds Model;           // bounds of the hull, in its local space
  Vector3 PivotPoint;     // middle of the vehicle, in world space
  Vector3 Velocity;
  float Turning = 0;  // degrees/s, to the right
};

/// Calculates the pose of a follow camera. Angles are in radians, unless a name says otherwise.
struct FollowCameraMath {
  static constexpr float Clearance = 0.5f;  // metres between the camera and a wall

  // Seconds by which the camera lags behind its vehicle. The position lags by 0.2 seconds in `CatchUp`, and by 0.1
  // seconds in the pose request. The direction lags by about 0.2 seconds. Only half of that is compensated, because the
  // camera would otherwise turn too far when the vehicle stops turning.
  static constexpr float MovingLag = 0.3f, TurningLag = 0.1f;

  static Vector3 CameraPosition(const FollowedVehicle& vehicle, const FollowZoomCurve& curve, FollowCameraState& state,
                                const Vector3& offset, float yawDegrees);
  /// Returns how far ahead of the vehicle the camera has to look, in the camera's own space. This keeps a vehicle in
  /// the middle of the picture while it moves sideways or backwards.
  static Vector3 Lead(const FollowedVehicle& vehicle, float yawDegrees);
  static CameraPose InitialPose(const FollowedVehicle& vehicle, const FollowZoomCurve& curve, const Vector3& offset);

  /// Returns the point at this distance behind the origin, or a point in front of the wall between them.
  static Vector3 ProbeBack(const Vector3& origin, const Vector3& direction, float length, int mask);

  // Negative when the camera looks down.
  static float TargetPitch(const FollowCameraState& state, const FollowZoomCurve& curve);
  static void UpdatePitch(Vector3& angles, const FollowZoomCurve& curve, float seconds, FollowCameraState& state,
                          bool isFast);
  static void UpdateYaw(const Vector3& direction, Vector3& angles, float seconds, FollowCameraState& state,
                        bool isFast);
  static void ReturnRoll(Vector3& angles, float degreesPerSecond, float seconds);
  static float DeadZoneSpeed(float error, float previousSpeed, bool isFast);

  /// Returns the next position on the way from the current position to the computed one.
  static Vector3 CatchUp(float seconds, const Vector3& computed, const Vector3& current, FollowCameraState& state,
                         const Vector3& target, bool isRotating);

  /// Returns the end of a step. Slides along walls instead of entering them.
  static Vector3 SlideAlongWalls(float seconds, const Vector3& current, const Vector3& next, const Vector3& computed,
                                 FollowCameraState& state);

  static Vector3 FlatDirection(const Vector3& v);
  static Vector3 ViewDirection(float slope, const Vector3& v);  // tilted down by the slope
};

}  // namespace game
