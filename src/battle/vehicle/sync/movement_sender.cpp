/*
 * Decides when the movement of a vehicle driven on this client goes to the server, and builds the
 * packets. A vehicle takes part while it has a MovementSendState, which BeginSending adds and
 * EndSending removes. Control events and the checks around each physics step lead to Send, which
 * picks the parts, and then to SendPacket, which tests them, records them as last sent and
 * schedules the event. The checks compare the body with that record, and StoreState keeps the
 * state from before the next step for them.
 */
#include "battle/vehicle/sync/movement_sender.h"

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/bot_brain.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/needs/clock.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "net/protocol/value_codecs.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

INSTALL("NetworkStartup.RegisterSystems", 500, MovementSender);
REGISTER(MovementSendEvent);
REGISTER(MovementReceivedEvent);
REGISTER(MovementPartReceivedEvent);
REGISTER(SpawnMovementComponent);
REGISTER(MovementRevisionComponent);

// Leaves out the vertical part, so falling or jumping does not count as speed. Compare the result
// with squared limits.
static float LevelSpeedSquared(const Vector3& velocity) { return velocity.X * velocity.X + velocity.Z * velocity.Z; }

MovementSender::MovementSender() {
  On<&MovementSender::BeginSending>();
  On<&MovementSender::EndSending>();
  On<&MovementSender::SendStateOnEvent>();
  On<&MovementSender::SendTurretOnEvent>();
  On<&MovementSender::SendAllOnEvent>();
  On<&MovementSender::NotifyAndSendAll>();
  On<&MovementSender::CheckHeartbeat>();
  On<&MovementSender::CheckBodyLineOfSight>();
  On<&MovementSender::CheckStateDrift>();
  // The drift check needs the velocity from before the step. If StoreState ran first, the old and
  // the new velocity would be practically the same, and neither a kick nor a loss of speed would
  // show.
  On<&MovementSender::StoreState>().After<&MovementSender::CheckStateDrift>();
  On<&MovementSender::ResetSendClock>();
}

// A second driver can arrive while the first is still there. The existing record is then kept,
// with its times and last sent state.
void MovementSender::BeginSending(ComponentAddedEvent&, AnyOf<OwnNode, BotNode> vehicle) {
  vehicle.Entity->AddComponentIfAbsent<MovementSendState>();
}
void MovementSender::EndSending(ComponentRemovedEvent&, AnyOf<OwnNode, BotNode> vehicle) {
  // Counts on the removed component still being on the entity while this event is handled. If both
  // drivers are found, one of them remains, and sending must go on.
  const bool hasTwoDrivers =
      vehicle.Entity->HasComponentOf<DriveInputComponent>() && vehicle.Entity->HasComponentOf<BotBrain>();
  if (!hasTwoDrivers) vehicle.Entity->RemoveComponentIfPresent<MovementSendState>();
}

// Asks for the state alone, because Send puts the axes into each packet anyway.
void MovementSender::SendStateOnEvent(ChassisControlChangedEvent&, SenderNode& vehicle, Guns guns) {
  Send(StatePart, vehicle, guns);
}
// The event belongs to a gun, so the vehicle that sends is found through their common group.
void MovementSender::SendTurretOnEvent(TurretControlChangedEvent&, TurretNode&,
                                       Joined<VehicleGroupComponent, SenderNode> vehicle, Guns guns) {
  Send(TurretPart, *vehicle, guns);
}
void MovementSender::SendAllOnEvent(ComponentAddedEvent&, ControlNode&, Self<SenderNode> vehicle, Guns guns) {
  Send(AllParts, *vehicle, guns);
}
void MovementSender::NotifyAndSendAll(ComponentRemovedEvent&, ControlNode&, Self<SenderNode> vehicle, Guns guns) {
  ScheduleEventOfTypeOnNode<ChassisControlChangedEvent>(*vehicle);
  Send(AllParts, *vehicle, guns);
}
void MovementSender::StoreState(AfterFixedStepEvent&, SenderNode& vehicle) {
  vehicle.Sent->StoredState = CaptureLive(vehicle);
}
void MovementSender::ResetSendClock(MovementSnappedEvent&, SenderNode& vehicle) {
  // Makes the pause in CheckHeartbeat as long as the level time. At 50 seconds the pause is 50,
  // above the limit of 2, so the next check sends everything from the new place.
  vehicle.Sent->LastStateSendTime = 0;
  vehicle.Sent->StoredState = CaptureLive(vehicle);  // a state from before the jump must not be sent
}

/// Returns the current state. During the events after a step, returns the state from before the step.
MovementState MovementSender::CaptureState(SenderNode& vehicle) {
  return FrameClock::Mode() == 2 ? vehicle.Sent->StoredState : CaptureLive(vehicle);
}

MovementState MovementSender::CaptureLive(SenderNode& vehicle) {
  const Rigidbody& body = *vehicle.Body->Rigidbody;
  Vector3 velocity = body.Velocity();
  float limit = vehicle.Steppers->Speed.Current, squared = LevelSpeedSquared(velocity);
  // Caps the level speed but keeps the direction and the vertical part. With a limit of 10 and a
  // velocity of (12, 3, 0), 144 is above 100, so -2 times (1, 0, 0) is added and (10, 3, 0) is
  // sent. A vehicle without level speed never gets here, so the normalized vector is not zero.
  if (squared > limit * limit) {
    velocity += (limit - std::sqrt(squared)) * Vector3(velocity.X, 0, velocity.Z).Normalized();
  }
  return {.Position = vehicle.Colliders->BoundsCentre(),
          .Velocity = velocity,
          .AngularVelocity = body.AngularVelocity(),
          .Orientation = body.GetTransform()->Rotation()};
}

/// Sends the requested parts. Leaves out a part that was already sent at the same game time.
void MovementSender::Send(int parts, SenderNode& vehicle, Guns guns) {
  // The guns are joined through the group and may be absent. Without this test, the access to the
  // first gun below would be out of range.
  if (!vehicle.Body->Rigidbody || guns.empty()) return;
  TurretState& turret = *guns[0].Turret;
  float now = Time::TimeSinceLevelLoad();
  MovementPacket packet;
  if (parts & StatePart && vehicle.Sent->LastStateSendTime != now) packet.State = CaptureState(vehicle);
  if (parts & TurretPart && vehicle.Sent->LastTurretSendTime != now) packet.TurretAngle = turret.Angle;
  // The axes are filled in whichever parts were asked for. A packet whose state and angle were
  // both left out still carries them.
  packet.MoveAxis = vehicle.Chassis->EffectiveMoveAxis;
  packet.TurnAxis = vehicle.Chassis->EffectiveTurnAxis;
  packet.TurretAxis = turret.EffectiveAxis;
  // The fraction of a millisecond is cut off, not rounded: 2.0625 seconds become 2062.
  packet.TimeMs = TruncToInt32(now * 1000.0f);
  // The turret is told only after the packet was accepted, and learns whether its angle was in it.
  if (SendPacket(packet, vehicle)) turret.NoteTold(packet.TurretAngle.has_value());
}

bool MovementSender::SendPacket(const MovementPacket& packet, SenderNode& vehicle) {
  double now = Time::TimeSinceLevelLoad();
  if (packet.State) {
    // A bad state stops the whole packet, including the axes. The record stays unchanged, so the
    // later checks still compare with the last state that passed.
    if (!PhysicsUtil::IsValidMovementState(*packet.State)) return false;
    // This is the reference for the wall, drift and heartbeat checks. It must change together with
    // the send time, or the heartbeat would measure from the wrong moment.
    vehicle.Sent->LastSentState = packet.State;
    vehicle.Sent->LastStateSendTime = now;
    Logger->Format(LogLevel::Debug, "State to send: {0}", *packet.State);
  }
  if (packet.TurretAngle) {
    if (!PhysicsUtil::IsFinite(*packet.TurretAngle)) {
      Logger->Format(LogLevel::Error, "Turret angle not sent, not finite: {0}\n{1}", *packet.TurretAngle,
                     Debug::StackTrace());
      return false;
    }
    vehicle.Sent->LastTurretSendTime = now;
    Logger->Format(LogLevel::Debug, "Turret angle to send: {0}", *packet.TurretAngle);
  }
  MovementSendEvent sent;
  sent.Packet = packet;
  ScheduleEvent(sent, *vehicle.Entity);
  Logger->Format(LogLevel::Debug, "Sent {0}", packet);
  return true;
}

/// Sends the state if there is a wall between the vehicle and its last sent position. Otherwise the vehicle would jump
/// on other clients.
void MovementSender::CheckBodyLineOfSight(AfterFixedStepEvent&, SenderNode& vehicle, Guns guns) {
  constexpr float radius = 0.04f;
  const std::optional<MovementState>& told = vehicle.Sent->LastSentState;
  if (!told || !vehicle.Body->Rigidbody) return;
  Vector3 way = vehicle.Body->Rigidbody->WorldCenterOfMass() - told->Position;
  // 1e-4 is the square of 0.01, so a way shorter than 1 cm is skipped. This also keeps a zero
  // vector from being normalized for the cast.
  if (way.SqrMagnitude() < 1e-4f) return;
  if (Physics::SphereCast(told->Position, radius, way.Normalized(), way.Magnitude(), LayerMasks::Ground)) {
    Send(StatePart, vehicle, guns);
  }
}

void MovementSender::CheckStateDrift(AfterFixedStepEvent&, SenderNode& vehicle, Guns guns) {
  if (vehicle.Body->Rigidbody && HasDrifted(vehicle)) Send(StatePart, vehicle, guns);
}

bool MovementSender::HasDrifted(SenderNode& vehicle) {
  const std::optional<MovementState>& told = vehicle.Sent->LastSentState;
  // Nothing was sent yet, so there is nothing to compare with and a first state is due.
  if (!told) return true;
  Vector3 now = vehicle.Body->Rigidbody->Velocity(), before = vehicle.Sent->StoredState.Velocity;
  // Measures upward acceleration. Falling speed counts as 0, so a landing that goes from -5 to 0
  // gives nothing. With a step of 0.02 seconds, a rise from 0 to 0.5 gives 25 and triggers.
  bool isKickedUp = (std::max(now.Y, 0.0f) - std::max(before.Y, 0.0f)) / Time::FixedDeltaTime() > 20;
  // True if the vehicle was faster before this step than it is now and than the server was told.
  // With 5 told, 8 before and 7.5 now, 64 exceeds both 56.26 and 25.01. CaptureState then gives
  // the state from before the step, so the peak itself is sent. The margin of 0.01 hides rounding
  // noise.
  bool slowsFromPeak = LevelSpeedSquared(before) > LevelSpeedSquared(now) + 0.01f &&
                       LevelSpeedSquared(before) > LevelSpeedSquared(told->Velocity) + 0.01f;
  Vector3 away = vehicle.Body->Rigidbody->Position() - told->Position;
  // 25 is the square of 5, so a level distance above 5 or a height difference above 1.5 is enough
  // on its own.
  return isKickedUp || slowsFromPeak || LevelSpeedSquared(away) > 25 || std::fabs(away.Y) > 1.5f;
}

void MovementSender::CheckHeartbeat(FixedUpdateEvent&, SenderNode& vehicle, Guns guns) {
  MovementSendState& sent = *vehicle.Sent;
  const double pause = Time::TimeSinceLevelLoad() - sent.LastStateSendTime;  // negative after a new map was loaded
  // The absolute value covers a level clock that started again: with a last send at 300 and a time
  // of 1, the pause is -299 and still triggers. Packets without a state do not shorten the pause.
  if (std::fabs(pause) >= 2 || !sent.LastSentState) {
    Send(AllParts, vehicle, guns);
  } else if (sent.SentRevision != vehicle.Revision->Revision) {
    sent.SentRevision = vehicle.Revision->Revision;
    Send(AllParts, vehicle, guns);
  }
  ReportBadFloats(*vehicle.Entity);
}

void MovementSender::ReportBadFloats(const IEntity& vehicle) {
  // The counters belong to FloatCodec and are shared by all vehicles. The vehicle in the message
  // is the one whose check ran first, not necessarily the source of the numbers.
  int& encoded = *FloatCodec::EncodedNonFinite;
  int& decoded = *FloatCodec::DecodedNonFinite;
  if (encoded == 0 && decoded == 0) return;
  auto* group = vehicle.TryGetComponentOf<VehicleGroupComponent>();
  const std::string& last = *FloatCodec::LastNonFiniteEncode;
  Logger->Format(LogLevel::Error, "Vehicle {0}: {1} sent and {2} received numbers were not finite; last: {3}",
                 group ? group->Key : 0, encoded, decoded, last.empty() ? "none sent" : last);
  // These are references, so this clears the shared counters, and the same numbers are not
  // reported again at the next step.
  encoded = decoded = 0;
}

}  // namespace game
