#pragma once

#include "battle/camera/camera_pose.h"
#include "platform/core/geometry.h"

namespace game {

class FollowZoomCurve;

/// How a follow camera moves at the moment.
struct FollowCameraState {
  float DistanceRatio = 0;  // of its distance from the pivot to the one it would have without obstacles
  float CatchUpSpeed = 0;   // m/s
  float PitchSpeed = 0;     // radians/s
  float YawSpeed = 0;
  bool UseObstructionPitch = true;  // looks flatter when an obstacle pushes it forward
  float HeldTime = 0;               // seconds for which a wall has kept it from coming nearer
};

struct FollowCameraSettings : PlainComponent {
  float ZoomSpeed = 0.5f;      // per second of a held key
  float RollReturnSpeed = 60;  // degrees/s
  FIELDS(PlainComponent, ZoomSpeed, RollReturnSpeed)
  FollowCameraState State;
};
struct FollowCameraInput : PlainComponent {
  float YawOffset = 0;    // degrees from the target's heading
  float OffsetInput = 0;  // of this frame, up and down
  FIELDS(PlainComponent, YawOffset, OffsetInput)
};
/// Moves the point that the camera turns around, in the space of the view. `FollowInputSystem` writes it: the camera
/// looks ahead of a vehicle that moves.
struct FollowOffset : PlainComponent {
  Vector3 Offset;
  FIELDS(PlainComponent, Offset)
};

/// What a follow camera must know of the vehicle.
struct FollowedVehicle {
  Ref<Transform> Target;  // turns with the gun, and stands on a mount
  Bounds Model;           // of the hull, in its own space
  Vector3 PivotPoint;     // the middle of the vehicle in the world
  Vector3 Velocity;
  float Turning = 0;  // degrees/s, to the right
};

/// Where a follow camera belongs. Angles in radians, unless a name says otherwise.
struct FollowCameraMath {
  static constexpr float Clearance = 0.5f;  // from walls

  // Seconds by which the camera is behind its vehicle. Its place is eased twice: by `CatchUp` in a fifth of a second,
  // and by the request for its pose in a tenth. Its direction follows faster, in two steps of a ninth and a twelfth of
  // a second, and only half of that is made up for: the camera would swing on when the vehicle stops turning.
  static constexpr float MovingLag = 0.3f, TurningLag = 0.1f;

  static Vector3 CameraPosition(const FollowedVehicle& vehicle, const FollowZoomCurve& curve, FollowCameraState& state,
                                const Vector3& offset, float yawDegrees);
  /// How far ahead of the vehicle it has to aim, in the space of its view, so that a vehicle that moves sideways or
  /// backwards in the picture stays in its middle.
  static Vector3 Lead(const FollowedVehicle& vehicle, float yawDegrees);
  static CameraPose InitialPose(const FollowedVehicle& vehicle, const FollowZoomCurve& curve, const Vector3& offset);

  /// The point that lies against the direction, or in front of the wall before it.
  static Vector3 ProbeBack(const Vector3& origin, const Vector3& direction, float length, int mask);

  static float TargetPitch(const FollowCameraState& state, const FollowZoomCurve& curve);  // down is negative
  static void UpdatePitch(Vector3& angles, const FollowZoomCurve& curve, float seconds, FollowCameraState& state,
                          bool isFast);
  static void UpdateYaw(const Vector3& direction, Vector3& angles, float seconds, FollowCameraState& state,
                        bool isFast);
  static void ReturnRoll(Vector3& angles, float degreesPerSecond, float seconds);
  static float DeadZoneSpeed(float error, float previousSpeed, bool isFast);

  /// The next position on the way from the present one to the computed one.
  static Vector3 CatchUp(float seconds, const Vector3& computed, const Vector3& current, FollowCameraState& state,
                         const Vector3& target, bool isRotating);

  /// Where a step ends that must not lead into a wall.
  static Vector3 SlideAlongWalls(float seconds, const Vector3& current, const Vector3& next, const Vector3& computed,
                                 FollowCameraState& state);

  static Vector3 FlatDirection(const Vector3& v);
  static Vector3 ViewDirection(float slope, const Vector3& v);  // downwards by the slope
};

}  // namespace game
