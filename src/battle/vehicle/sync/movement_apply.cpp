/*
 * Applies movement that came from the server to the body, the drive axes and the turrets of a
 * vehicle. Full packets and partial ones reach vehicles that have neither drive input nor a bot
 * brain, and may be blended with the current state; a new spawn component places its vehicle
 * without blending. All three handlers use the same steps: ApplyState, then the axes, the turret
 * angle and the turret axis. ApplyState refuses implausible states, lets Blend change the rest,
 * and then writes rotation, position and velocities in that order.
 */
#include "battle/vehicle/sync/movement_apply.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/physics/drawn_poses.h"
#include "services/math/game_layers.h"

namespace game {

INSTALL("NetworkStartup.RegisterSystems", 500, MovementApplySystem);
REGISTER(UnsmoothedMovementComponent);

MovementApplySystem::MovementApplySystem() {
  On<&MovementApplySystem::ReceivePacket>();
  On<&MovementApplySystem::ReceivePartial>();
  On<&MovementApplySystem::ApplyStoredMovement>();
}

// The state and the turret angle are optional in a packet and are skipped if absent. The axes are
// plain numbers, so they are applied each time.
void MovementApplySystem::ReceivePacket(MovementReceivedEvent& event, RemoteNode& vehicle, Guns guns) {
  const MovementPacket& packet = event.Packet;
  Logger->Format(LogLevel::Debug, "Received {0}", packet);
  ApplyState(vehicle, packet.State, false);
  ApplyAxes(vehicle, {packet.MoveAxis, packet.TurnAxis});
  ApplyTurretAngle(guns, packet.TurretAngle);
  ApplyTurretAxis(guns, packet.TurretAxis);
}

void MovementApplySystem::ReceivePartial(MovementPartReceivedEvent& event, RemoteNode& vehicle, Guns guns) {
  ApplyState(vehicle, event.State, false);
  if (event.Axes) ApplyAxes(vehicle, *event.Axes);
  ApplyTurretAngle(guns, event.TurretAngle);
  if (event.TurretAxis) ApplyTurretAxis(guns, *event.TurretAxis);
}

// The vehicle may have no chassis yet, so the drive axes are set only if there is one. The event
// at the end also reaches MovementSender, which then restarts its send clock and replaces its
// stored state.
void MovementApplySystem::ApplyStoredMovement(ComponentAddedEvent&, SpawnNode& vehicle,
                                              Self<Optional<VehicleNode>> driven, Guns guns) {
  const SpawnMovementComponent& spawn = *vehicle.Spawn;
  Logger->Format(LogLevel::Debug, "{0} appears at {1}", vehicle, spawn.State);
  ApplyState(vehicle, spawn.State, true);
  if (driven) ApplyAxes(*driven, spawn.Axes);
  ApplyTurretAngle(guns, spawn.TurretAngle);
  ApplyTurretAxis(guns, spawn.TurretAxis);
  ScheduleEventOfTypeOnNode<MovementSnappedEvent>(vehicle);
}

void MovementApplySystem::ApplyState(BodyNode& vehicle, const std::optional<MovementState>& received, bool forceSnap) {
  if (!received || !vehicle.Body->Rigidbody || !IsPlausible(*received)) return;
  const StepPoses real;  // uses the pose of the last step, not the interpolated one that is drawn
  MovementState state = *received;
  // So far the parts were only tested for being finite, so the length of the quaternion may still
  // differ from 1.
  state.Orientation = state.Orientation.Normalized();
  // Blend writes the mixed state back into this variable. If it returns false, the received state
  // stays and the vehicle jumps to it.
  bool isBlended = Blend(vehicle, forceSnap, state);
  Logger->Debug(isBlended ? "State applied with interpolation" : "State applied without interpolation");
  Rigidbody& body = *vehicle.Body->Rigidbody;
  Transform& transform = *body.GetTransform();
  PhysicsUtil::SetRotationSafe(transform, state.Orientation);
  // The position in a state is the centre of the colliders, not the origin of the transform. With
  // the origin at height 0 and the centre at height 1, the offset is -1, so a received height of 3
  // puts the origin at 2 and the centre at 3. This must come after the rotation is set, because
  // turning the vehicle moves the centre relative to the origin.
  Vector3 offset = transform.Position() - vehicle.Colliders->BoundsCentre();
  PhysicsUtil::SetPositionSafe(transform, state.Position + offset);
  PhysicsUtil::SyncBodyPoseFromTransform(body);
  PhysicsUtil::SetVelocitySafe(body, state.Velocity);
  PhysicsUtil::SetAngularVelocitySafe(body, state.AngularVelocity);
}

/// Whether a vehicle can be that far away and that fast.
bool MovementApplySystem::IsPlausible(const MovementState& state) {
  if (!PhysicsUtil::IsValidMovementState(state)) return false;
  // The limits are exclusive: a position exactly 100000 from the world origin is refused. Huge
  // finite numbers fail here too, even if their magnitude overflows to infinity.
  if (state.Position.Magnitude() < 1e5f && state.Velocity.Magnitude() < 1e3f &&
      state.AngularVelocity.Magnitude() < 1e3f) {
    return true;
  }
  Logger->Format(LogLevel::Warn, "State ignored, too far away or too fast: {0}", state);
  return false;
}

// Halfway blending spreads a correction over several packets. If the vehicle is at 0 and the
// server keeps sending 4, it is put at 2, then at 3, then at 3.5, apart from its own motion
// between packets.
bool MovementApplySystem::Blend(BodyNode& vehicle, bool forceSnap, MovementState& state) {
  if (forceSnap || vehicle.Entity->HasComponentOf<UnsmoothedMovementComponent>()) return false;
  MovementState now = CaptureStateUncapped(vehicle);
  if (!PathClear(now.Position, state.Position) || OrientationDiffers(now.Orientation, state.Orientation)) return false;
  state = Interpolate(now, state, 0.5f);
  return true;
}

// Uses the same centre as the received states, so both ends of the blend can be compared. Unlike
// the capture in MovementSender, it does not cap the velocity.
MovementState MovementApplySystem::CaptureStateUncapped(BodyNode& vehicle) {
  const Rigidbody& body = *vehicle.Body->Rigidbody;
  return {.Position = vehicle.Colliders->BoundsCentre(),
          .Velocity = body.Velocity(),
          .AngularVelocity = body.AngularVelocity(),
          .Orientation = body.Rotation()};
}

bool MovementApplySystem::PathClear(const Vector3& from, const Vector3& to) {
  Vector3 way = to - from;
  // Below 5 metres the path counts as clear without a cast, so a correction of 4 metres is blended
  // even through ground. From 5 metres on, the ray decides. The squared comparison avoids a square
  // root.
  return way.SqrMagnitude() < SnapDistance * SnapDistance ||
         !Physics::Raycast(from + ProbeOffset, way, way.Magnitude(), LayerMasks::Ground);
}
bool MovementApplySystem::OrientationDiffers(const Quaternion& a, const Quaternion& b) {
  // A difference of exactly 60 degrees is still blended.
  return Quaternion::Angle(a, b) > SnapAngle;
}
MovementState MovementApplySystem::Interpolate(const MovementState& a, const MovementState& b, float t) {
  return {.Position = Vector3::Lerp(a.Position, b.Position, t),
          .Velocity = Vector3::Lerp(a.Velocity, b.Velocity, t),
          .AngularVelocity = Vector3::Slerp(a.AngularVelocity, b.AngularVelocity, t),
          .Orientation = Quaternion::Slerp(a.Orientation, b.Orientation, t)};
}

void MovementApplySystem::ApplyAxes(VehicleNode& vehicle, DriveAxes axes) {
  vehicle.Chassis->MoveAxis = SoundAxis(axes.Move);
  vehicle.Chassis->TurnAxis = SoundAxis(axes.Turn);
  // Logs the axes as they were received, before SoundAxis limited them.
  Logger->Format(LogLevel::Debug, "Drive axes set to {0} and {1}", axes.Move, axes.Turn);
}

void MovementApplySystem::ApplyTurretAngle(Guns guns, std::optional<float> angle) {
  if (!angle) return;
  if (!PhysicsUtil::IsFinite(*angle)) {
    Logger->Format(LogLevel::Warn, "Turret angle ignored, not finite: {0}", *angle);
    return;
  }
  // A packet has one angle, so all guns of the vehicle get the same one. The position is also set
  // back to zero, which keeps each gun at the origin of its parent.
  for (TurretNode& gun : guns) {
    gun.Turret->Angle = TurretMath::Wrap360(*angle);
    Transform& object = *gun.Object->GameObject->GetTransform();
    PhysicsUtil::SetLocalRotationSafe(object, Quaternion::AngleAxis(gun.Turret->Angle, Vector3::Up));
    object.SetLocalPosition(Vector3::Zero);
  }
  Logger->Format(LogLevel::Debug, "Turret angle set to {0}", *angle);
}

void MovementApplySystem::ApplyTurretAxis(Guns guns, float axis) {
  // The limit is applied per gun, so a bad axis logs one warning for each of them.
  for (TurretNode& gun : guns) gun.Turret->InputAxis = SoundAxis(axis);
  Logger->Format(LogLevel::Debug, "Turret axis set to {0}", axis);
}

/// Limits an axis to the range from -1 to 1. Returns 0 if the axis is not finite.
float MovementApplySystem::SoundAxis(float axis) {
  // NaN fails both comparisons, so it reaches the warning as well. An axis of 1.5 becomes 1 and -3
  // becomes -1, but infinity becomes 0 instead of 1.
  if (axis >= -1 && axis <= 1) return axis;
  Logger->Format(LogLevel::Warn, "Axis limited, not between -1 and 1: {0}", axis);
  return PhysicsUtil::IsFinite(axis) ? Mathf::Clamp(axis, -1, 1) : 0;
}

}  // namespace game
