/*
 * Computes the pose of the camera behind a vehicle in two stages. The wanted position and angles
 * follow from the vehicle, the zoom curve and the walls nearby; the current pose then moves
 * towards them step by step. `CameraPosition` has to run before the pitch is calculated, because
 * it stores the distance ratio that `TargetPitch` reads. `SlideAlongWalls` then corrects the step
 * that `CatchUp` proposes. `FollowCameraState` carries speeds and the time at a wall into the next
 * frame, so two cameras must not share one.
 */
#include "battle/camera/modes/follow_camera.h"
#include "battle/camera/modes/follow_zoom.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"
#include "services/math/math_util.h"

namespace game {

constexpr float Degree = Mathf::Deg2Rad;

// Starts at a pivot above the turret mount, goes back and up along the slope of the zoom curve,
// then further back to make room for the hull. Both stretches end early at a wall.
Vector3 FollowCameraMath::CameraPosition(const FollowedVehicle& vehicle, const FollowZoomCurve& curve,
                                         FollowCameraState& state, const Vector3& offset, float yawDegrees) {
  constexpr float shortHull = 1.2f, hullScale = 1.981962f, pivotHeight = 0.2f, leastDistance = 3;
  const Transform& target = *vehicle.Target;
  int mask = BitMask::Clear(LayerMasks::Ground, target.GetGameObject()->Layer);
  Ref<Transform> stand = target.Parent();
  if (!stand) stand = vehicle.Target;  // a turret without a vehicle has no parent
  Vector3 mount = stand->LocalPosition();

  // Long hulls, and turrets in front of the vehicle's middle, push the camera back.
  float halfLength = vehicle.Model.Extents.Z;
  // A half length up to 1.2 m adds nothing; one of 3.18 m has a factor of about 1 and adds about
  // 3.18 m.
  float back = std::max(0.0f, (halfLength - shortHull) / hullScale) * halfLength;
  back -= stand->InverseTransformPoint(vehicle.PivotPoint).Z - mount.Z;

  Vector3 angles = target.EulerAngles();
  Quaternion view = Quaternion::Euler(angles.X, angles.Y + yawDegrees, angles.Z);
  Vector3 shift = view * Vector3(0, 0, -(back + mount.Z));
  Vector3 pivot = target.Position() + view * (mount + offset) + Vector3::Up * pivotHeight;
  Vector3 ahead = Quaternion::Euler(0, yawDegrees, 0) * target.Forward();

  Vector3 position = ProbeBack(pivot, ViewDirection(curve.Height() / curve.Back(), ahead), curve.Distance(), mask);
  float distance = Vector3::Distance(pivot, position);
  state.DistanceRatio = distance / curve.Distance();
  // Too close to the pivot, the camera rises instead, because `ProbeBack` moves against its
  // direction. At 1.2 m it rises by up to 1.8 m.
  if (distance < leastDistance) return ProbeBack(position, Vector3::Down, leastDistance - distance, mask);

  RaycastHit hit;
  Vector3 direction = shift.Normalized();
  if (!Physics::Raycast(position, direction, hit, shift.Magnitude(), mask)) return position + shift;
  // A wall 2 m away allows 1.5 m. The limit of 0 stops a closer wall from reversing the move.
  return position + direction * std::max(0.0f, hit.Distance - Clearance);
}

Vector3 FollowCameraMath::Lead(const FollowedVehicle& vehicle, float yawDegrees) {
  const Quaternion view = Quaternion::Euler(0, vehicle.Target->EulerAngles().Y + yawDegrees, 0);
  const Vector3 speed = Quaternion::Inverse(view) * vehicle.Velocity;
  // Driving forwards gives no lead, as only a negative Z is kept. Moving sideways at 4 m/s gives
  // 1.2 m.
  const Vector3 lead = Vector3(speed.X, 0, std::min(speed.Z, 0.0f)) * MovingLag;
  RaycastHit hit;
  const float length = lead.Magnitude();
  if (length < Clearance ||
      !Physics::Raycast(vehicle.Target->Position(), view * lead, hit, length + Clearance, LayerMasks::Ground)) {
    return lead;
  }
  return lead * (std::max(0.0f, hit.Distance - Clearance) / length);  // keeps the pivot out of the wall
}

CameraPose FollowCameraMath::InitialPose(const FollowedVehicle& vehicle, const FollowZoomCurve& curve,
                                         const Vector3& offset) {
  FollowCameraState state;
  Vector3 position = CameraPosition(vehicle, curve, state, offset, 0), ahead = vehicle.Target->Forward();
  Vector3 angles(-TargetPitch(state, curve), std::atan2(ahead.X, ahead.Z));
  return {position, Quaternion::Euler(angles * Mathf::Rad2Deg)};
}

Vector3 FollowCameraMath::ProbeBack(const Vector3& origin, const Vector3& direction, float length, int mask) {
  RaycastHit hit;
  if (Physics::Raycast(origin, -direction, hit, length, mask)) return hit.Point + hit.Normal * Clearance;
  return origin - direction * length;
}

float FollowCameraMath::TargetPitch(const FollowCameraState& state, const FollowZoomCurve& curve) {
  float pitch = std::max(0.0f, curve.Angle() - 10 * Degree), ratio = state.DistanceRatio;
  // Flat views keep their pitch; at a pitch of 0, the division by the tangent below would fail.
  if (ratio >= 1 || pitch < 5 * Degree || !state.UseObstructionPitch) return -pitch;
  // Looks at the point that the camera would see from its full distance.
  float height = std::sin(pitch) * curve.Distance();
  // With a curve angle of 30 degrees, the pitch is 20. At half the distance, it flattens to about
  // 15 degrees.
  return -std::atan2(ratio * height, (1 / std::tan(pitch) - (1 - ratio) / std::tan(curve.Angle())) * height);
}

// The speed grows from zero at the edge of a one-degree dead zone: an error of 11 degrees gives 30
// degrees/s, or 90 if fast. Inside the zone, the previous speed continues, so the camera does not
// stop abruptly.
float FollowCameraMath::DeadZoneSpeed(float error, float previousSpeed, bool isFast) {
  float factor = isFast ? 9 : 3;
  if (error < -Degree) return (error + Degree) * factor;
  if (error > Degree) return (error - Degree) * factor;
  return previousSpeed;
}

/// Turns an angle towards its goal without passing it.
static void Chase(float goal, float& angle, float& speed, float seconds, bool isFast) {
  float error = MathUtil::WrapAngleRadiansOnce(goal - MathUtil::WrapAngleRadians(angle));
  speed = FollowCameraMath::DeadZoneSpeed(error, speed, isFast);
  float step = speed * seconds;
  // A fast turn with an error of 5 degrees has a speed of 36 degrees/s. A frame of 0.2 s would
  // turn it by 7.2 degrees, so the step is cut to 5.
  if (error * step > 0 && std::fabs(error) < std::fabs(step)) step = error;
  angle += step;
  speed = MathUtil::SnapTo(speed, 0, 0.1f);
}
void FollowCameraMath::UpdatePitch(Vector3& angles, const FollowZoomCurve& curve, float seconds,
                                   FollowCameraState& state, bool isFast) {
  Chase(-TargetPitch(state, curve), angles.X, state.PitchSpeed, seconds, isFast);
}
void FollowCameraMath::UpdateYaw(const Vector3& direction, Vector3& angles, float seconds, FollowCameraState& state,
                                 bool isFast) {
  Chase(std::atan2(direction.X, direction.Z), angles.Y, state.YawSpeed, seconds, isFast);
}
void FollowCameraMath::ReturnRoll(Vector3& angles, float degreesPerSecond, float seconds) {
  float roll = MathUtil::WrapAngleRadians(angles.Z), step = degreesPerSecond * Degree * seconds;
  angles.Z = roll > 0 ? std::max(0.0f, roll - step) : std::min(0.0f, roll + step);
}

Vector3 FollowCameraMath::CatchUp(float seconds, const Vector3& computed, const Vector3& current,
                                  FollowCameraState& state, const Vector3& target, bool isRotating) {
  if (seconds <= 0) return current;  // nothing moves while the game is paused
  Vector3 way = computed - current;
  float lag = way.Magnitude();
  // A lag of 1.1 m gives 5 m/s. Closer than 0.1 m, the previous speed stays in use.
  if (lag > 0.1f) state.CatchUpSpeed = (lag - 0.1f) * 5;
  if (isRotating) {  // the further the camera has to turn around the target, the faster it moves
    float swing = Mathf::Clamp01(Vector3::Angle(computed - target, current - target) / 90);
    // The weight rises from 0 without a swing to about 0.29 at 45 degrees and 1 at 90 degrees. At
    // 1, the speed covers the whole lag in this frame.
    float weight = Mathf::Clamp01(std::sin((swing * 90 + 270) * Degree) + 1);
    state.CatchUpSpeed += (lag / seconds - state.CatchUpSpeed) * weight;
  }
  float step = Mathf::Clamp(seconds * state.CatchUpSpeed, 0, lag);
  state.CatchUpSpeed = MathUtil::SnapTo(state.CatchUpSpeed, 0, 0.1f);
  return current + way.Normalized() * step;
}

Vector3 FollowCameraMath::SlideAlongWalls(float seconds, const Vector3& current, const Vector3& next,
                                          const Vector3& computed, FollowCameraState& state) {
  // Metres and seconds; beyond these limits, the camera passes through the wall.
  constexpr float lostDistance = 8, longestStop = 0.7f;
  // The held time is cleared first, so every exit below restarts it unless the camera is still
  // stuck.
  const float held = std::exchange(state.HeldTime, 0.0f), distance = Vector3::Distance(current, computed);
  RaycastHit hit;
  Vector3 way = next - current;
  if (distance > lostDistance) return next;
  if (!Physics::Raycast(current, way, hit, way.Magnitude() + Clearance, LayerMasks::Ground)) return next;
  // Removes the part of the step that goes into the wall. A step of (3, 0, 4) against a wall
  // facing -Z becomes (3, 0, 0).
  const Vector3 beside = next - hit.Normal * Vector3::Dot(way, hit.Normal);
  // The camera counts as held if sliding brings it closer by less than a tenth of the step.
  if (distance - Vector3::Distance(beside, computed) < way.Magnitude() * 0.1f) state.HeldTime = held + seconds;
  return state.HeldTime > longestStop ? next : beside;
}

Vector3 FollowCameraMath::FlatDirection(const Vector3& v) {
  Vector3 flat = Vector3(v.X, 0, v.Z);
  float length = flat.Magnitude();
  // A vertical vector has no heading, so a fixed one avoids a division by zero.
  return length < vectors::ShortestLength ? Vector3::Right : flat / length;
}
Vector3 FollowCameraMath::ViewDirection(float slope, const Vector3& v) {
  return (FlatDirection(v) - Vector3::Up * slope).Normalized();
}

}  // namespace game
