/*
 * Drives vehicles on their tracks. When a vehicle is set up, its configuration is mended, its
 * tracks are built and its body gets mass and inertia. After that, each fixed step turns input
 * into effective axes, moves the speed limits, caps the speed, and casts the suspension rays. The
 * contacts found by the rays then decide how the vehicle grips, accelerates and turns, and whether
 * it is held on a slope, so the casting has to come before the driving.
 */
#include "battle/vehicle/driving/chassis_physics.h"

#include "battle/input/action_names.h"
#include "battle/input/input_service.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/launch_velocity.h"
#include "battle/vehicle/driving/push_off.h"
#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "services/math/game_layers.h"
#include "services/math/math_util.h"
#include "services/scene/entity_extensions.h"

namespace game {

INSTALL("BattleInstaller.RegisterCoreSystems", 500, ChassisPhysicsSystem);
REGISTER(ChassisSettingsBehaviour);

namespace {

constexpr float Cos45 = 0.70710677f, Cos60 = 0.5f;
constexpr float Deg60 = 1.0471976f, Deg15 = 0.2617994f;  // in radians

/// Calls a function for each ray, from front to back: the left one, then the right one.
void EachRay(const TracksComponent& tracks, auto&& call) {
  // Relies on both tracks having the same number of rays; BuildTracks sets them up with the same
  // RaysPerTrack.
  for (std::size_t i = 0; i < tracks.Left.Rays.size(); ++i) {
    call(tracks.Left.Rays[i]);
    call(tracks.Right.Rays[i]);
  }
}

/// The motion of the ground below the tracks. The ground can be another vehicle.
struct GroundMotion {
  Vector3 Velocity, Spin;
};
// Needs at least one contact, since it divides by their number; DriveStep returns early without
// one.
GroundMotion FindGroundMotion(const TracksComponent& tracks) {
  float count = static_cast<float>(tracks.ContactCount());
  Vector3 middle;
  EachRay(tracks, [&](const SuspensionRay& ray) {
    if (ray.HasContact) middle += ray.Hit.Point;
  });
  middle /= count;
  GroundMotion ground;
  EachRay(tracks, [&](const SuspensionRay& ray) {
    if (!ray.HasContact) return;
    ground.Velocity += ray.GroundPointVelocity;
    Vector3 arm = ray.Hit.Point - middle;
    // For an arm at right angles to the spin, arm × velocity / arm² is the angular velocity. Two
    // contacts 1 m to either side of the middle that move in opposite directions at 1 m/s each
    // give 1 radian/s, and so does their average. Contacts within 1 cm of the middle are left out,
    // as the division would blow up small errors.
    if (arm.SqrMagnitude() > 1e-4f) ground.Spin += Vector3::Cross(arm, ray.GroundPointVelocity) / arm.SqrMagnitude();
  });
  ground.Velocity /= count;
  ground.Spin /= count;
  return ground;
}

/// Returns 1 for up to 45 degrees of tilt, 0 from 60 degrees, and interpolates in between.
float SlopeFactor(float upY) {
  if (upY >= Cos45) return 1;
  if (!(upY >= Cos60)) return 0;
  // At 50 degrees of tilt: (60 - 50) / 15, about 0.67.
  return (Deg60 - std::acos(upY)) / Deg15;
}

/// Returns a change that brings a speed closer to 0, but not past 0.
float Slowing(float speed, float most) {
  float change = -static_cast<float>(MathUtil::Sign(speed)) * most;
  // If the change would flip the sign, the speed is cancelled exactly. With `most` = 0.5, a speed
  // of 2 changes by -0.5, but 0.3 changes by just -0.3. Without this, a vehicle at rest would
  // jitter around 0.
  return MathUtil::Sign(speed) != MathUtil::Sign(speed + change) ? -speed : change;
}

}  // namespace

ChassisPhysicsSystem::ChassisPhysicsSystem() {
  On<&ChassisPhysicsSystem::SetUpChassis>();
  On<&ChassisPhysicsSystem::ResetSpeedLimits>();
  On<&ChassisPhysicsSystem::SettleTracks>();
  On<&ChassisPhysicsSystem::UseNormalRayMask>();
  On<&ChassisPhysicsSystem::UseAlternateRayMask>();
  On<&ChassisPhysicsSystem::FixedStep>();
}

// Mends the numbers before anything is derived from them, as the tracks, limits and mass below use
// them directly.
void ChassisPhysicsSystem::SetUpChassis(ComponentAddedEvent&, SetUpNode& vehicle) {
  vehicle.Config->Mend();
  vehicle.Speed->Mend();
  vehicle.Mass->Mend();
  vehicle.Damping->Mend();
  // Removes the components of an earlier configuration.
  EntityExtensions::RemoveComponents<TracksComponent, ChassisComponent, SpeedLimitComponent,
                                     SpeedLimitSteppersComponent>(*vehicle.Entity);
  // Both tracks are given this same object, which then becomes the component of the entity.
  auto chassis = std::make_shared<ChassisComponent>();
  BuildTracks(vehicle, chassis);
  vehicle.Entity->AddComponent(chassis);
  vehicle.Entity->AddComponentOf<SpeedLimitComponent>();
  vehicle.Entity->AddComponentOf<SpeedLimitSteppersComponent>([&](SpeedLimitSteppersComponent& steppers) {
    // Starts at the configured limits, so a new vehicle does not have to wait for them to rise
    // from 0.
    steppers.Speed.Reset(vehicle.Speed->MaxSpeed);
    steppers.Turn.Reset(vehicle.Speed->MaxTurnSpeed);
  });
  vehicle.Body->Rigidbody->SetMass(vehicle.Mass->Mass);
  const BoxCollider& box = *vehicle.Colliders->BoundsCollider;
  // Comes after SetMass: the inertia of a box depends on its mass, which is not passed here.
  SetBoxInertia(*vehicle.Body->Rigidbody, box.Size, box.Center);
}

void ChassisPhysicsSystem::BuildTracks(SetUpNode& vehicle, std::shared_ptr<ChassisComponent> chassis) {
  auto config = vehicle.Entity->ShareComponentOf<ChassisConfigComponent>();
  const Vector3 size = vehicle.Colliders->BoundsCollider->Size, centre = vehicle.Colliders->BoundsCollider->Center;
  float length = size.Z * 0.8f;
  // The rays start RestLength above the underside of the box, so a ray of that length ends level
  // with the underside.
  float height = centre.Y - size.Y * 0.5f + config->RestLength;
  // Keeps the outer edge of a track flush with the side of the box: a box 3 m wide with tracks of
  // 0.6 m puts their middles 1.2 m from the centre.
  float offset = (size.X - config->TrackWidth) * 0.5f;
  // The vehicle may have become a ghost before it had tracks, when UseNormalRayMask had nothing to
  // change.
  const bool isGhost = vehicle.Entity->HasComponentOf<GhostComponent>();
  vehicle.Entity->AddComponentOf<TracksComponent>([&](TracksComponent& tracks) {
    for (Track* track : {&tracks.Left, &tracks.Right}) {
      int side = track == &tracks.Left ? -1 : 1;
      Vector3 origin(centre.X + static_cast<float>(side) * offset, height, centre.Z);
      track->Setup(vehicle.Body->Rigidbody, config->RaysPerTrack, origin, length, config, chassis, side,
                   vehicle.Damping->Damping);
      track->SetRayMask(isGhost ? LayerMasks::Ground : LayerMasks::GroundAndVehicles);
    }
  });
}

// After a snap, the limits jump to the configured values instead of approaching them step by step.
// The numbers are mended here too, since this can run before FixedStep has seen a change.
void ChassisPhysicsSystem::ResetSpeedLimits(MovementSnappedEvent&, SteppersNode& vehicle, Self<SpeedNode> config) {
  config->Speed->Mend();
  vehicle.Steppers->Speed.Reset(config->Speed->MaxSpeed);
  vehicle.Steppers->Turn.Reset(config->Speed->MaxTurnSpeed);
}

void ChassisPhysicsSystem::SettleTracks(MovementSnappedEvent&, TracksNode& vehicle) {
  for (Track* track : {&vehicle.Tracks->Left, &vehicle.Tracks->Right}) {
    for (SuspensionRay& ray : track->Rays) ray.Settle();
  }
}

/// The rays of a ghost hit only the ground. Solid vehicles can also stand on other vehicles.
void ChassisPhysicsSystem::UseNormalRayMask(ComponentAddedEvent&, GhostNode&, Self<TracksNode> vehicle) {
  vehicle->Tracks->Left.SetRayMask(LayerMasks::Ground);
  vehicle->Tracks->Right.SetRayMask(LayerMasks::Ground);
}
void ChassisPhysicsSystem::UseAlternateRayMask(ComponentRemovedEvent&, GhostNode&, Self<TracksNode> vehicle) {
  vehicle->Tracks->Left.SetRayMask(LayerMasks::GroundAndVehicles);
  vehicle->Tracks->Right.SetRayMask(LayerMasks::GroundAndVehicles);
}

void ChassisPhysicsSystem::FixedStep(FixedUpdateEvent& event, ChassisNode& vehicle,
                                     Self<Optional<PreciseCastNode>> precise, Self<Optional<LaunchNode>> launch,
                                     Self<Optional<InputAllowedNode>> inputAllowed, All<SteeringNode> steering) {
  float seconds = event.DeltaTime;
  // ThrustPerRay divides by the step's length. Written this way, the test also rejects NaN.
  if (!(seconds > 0)) return;
  // While the launch suspends the chassis, the whole step is skipped, including input and speed
  // limits.
  if (launch && launch->Launch->IsSuspending()) return;
  vehicle.Config->Mend();  // the server can change the configuration at any time
  vehicle.Speed->Mend();
  vehicle.Handling->Mend();
  if (vehicle.Entity->HasComponentOf<DriveInputComponent>()) {
    ReadDriveInput(vehicle, static_cast<bool>(inputAllowed), *steering->Option);
  }
  // Repeated in each step, although ReadDriveInput does it too: the ControlEnabledComponent can
  // come or go while the axes stay the same, and vehicles without a DriveInputComponent need it as
  // well.
  GateControl(vehicle);
  vehicle.Steppers->Speed.Target = vehicle.Speed->MaxSpeed;
  vehicle.Limits->MaxSpeed = vehicle.Steppers->Speed.Step(seconds);
  const Ref<Rigidbody>& body = vehicle.Body->Rigidbody;
  if (!body) return;
  CapSpeed(vehicle, launch ? &*launch->Launch : nullptr);
  vehicle.Steppers->Turn.Target = vehicle.Speed->MaxTurnSpeed;
  vehicle.Limits->MaxTurnSpeed = vehicle.Steppers->Turn.Step(seconds);

  // At the rest height of the hull, all rays together carry the weight of the vehicle.
  const ChassisConfigComponent& config = *vehicle.Config;
  // A resting ray is compressed by MaxRayLength - RestLength. With 2000 kg, gravity of 9.81, a
  // compression of 0.3 m and 10 rays, this gives 6540 N/m: each ray then carries 1962 N, and all
  // ten 19620 N, the full weight.
  vehicle.Chassis->SpringCoefficient =
      body->Mass() * Physics::Gravity().Magnitude() /
      ((config.MaxRayLength - config.RestLength) * static_cast<float>(2 * config.RaysPerTrack));
  float interval = 0;
  // Gives 0.05 to 0.1 for frequent casting and 0.1 to 0.15 otherwise; with a PreciseCastNode it
  // stays 0. The random part keeps vehicles from all casting in the same steps.
  if (!precise) interval = Random::Value() * 0.05f + (vehicle.CastRate->Frequent ? 0.05f : 0.1f);
  bool leftStands = vehicle.Tracks->Left.CastSuspensionRays(seconds, interval);
  // Stored in a variable before the test below, so that the right track is cast even if the left
  // one does not stand.
  bool rightStands = vehicle.Tracks->Right.CastSuspensionRays(seconds, interval);
  if (leftStands && rightStands && launch) launch->Launch->MarkLanded();
  DriveStep(vehicle, seconds);
  SlopeHoldStep(vehicle);
}

void ChassisPhysicsSystem::ReadDriveInput(ChassisNode& vehicle, bool isAllowed, const SteeringOptionComponent& option) {
  float turn = 0, move = 0;
  // Without permission the axes become 0, so the vehicle does not keep driving on its last input.
  // Opposite keys held together cancel out as well.
  if (isAllowed) {
    turn = InputService->ActionValue(DriveActions::TurnRight) - InputService->ActionValue(DriveActions::TurnLeft);
    move = InputService->ActionValue(DriveActions::Forward) - InputService->ActionValue(DriveActions::Backward);
  }
  if (option.InvertTurnInReverse && move < 0) turn = -turn;
  ChassisComponent& chassis = *vehicle.Chassis;
  // Unchanged input ends here, so the event is sent for real changes and not in each step.
  if (Vector2(turn, move) == Vector2(chassis.TurnAxis, chassis.MoveAxis)) return;
  chassis.TurnAxis = turn;
  chassis.MoveAxis = move;
  // Brings the effective axes up to date before the event about the change is scheduled.
  GateControl(vehicle);
  ScheduleEventOfTypeOnNode<ChassisControlChangedEvent>(vehicle);
}

// The driver's own axes are kept while control is disabled, so input that is still held takes
// effect again as soon as control returns.
void ChassisPhysicsSystem::GateControl(ChassisNode& vehicle) {
  ChassisComponent& chassis = *vehicle.Chassis;
  bool isEnabled = vehicle.Entity->HasComponentOf<ControlEnabledComponent>();
  chassis.EffectiveMoveAxis = isEnabled ? chassis.MoveAxis : 0;
  chassis.EffectiveTurnAxis = isEnabled ? chassis.TurnAxis : 0;
}

void ChassisPhysicsSystem::CapSpeed(ChassisNode& vehicle, const LaunchVelocity* launch) {
  float limit = vehicle.Limits->MaxSpeed;
  float strength = launch && launch->Active ? launch->SpeedLimitFactor() : 1;
  Vector3 velocity = vehicle.Body->Rigidbody->Velocity();
  // Height is ignored, so falling and jumping are not slowed.
  float squared = velocity.X * velocity.X + velocity.Z * velocity.Z;
  if (!(squared > limit * limit)) return;
  // A strength of 1 cuts the speed to the limit, and a lower one removes part of the excess. At 15
  // m/s with a limit of 12, strength 1 gives a share of 0.8 and 12 m/s, strength 0.5 a share of
  // 0.9 and 13.5 m/s.
  float share = (limit / std::sqrt(squared) - 1) * Mathf::Clamp01(strength) + 1;
  PhysicsUtil::SetVelocitySafe(*vehicle.Body->Rigidbody, {velocity.X * share, velocity.Y, velocity.Z * share});
}

void ChassisPhysicsSystem::DriveStep(ChassisNode& vehicle, float seconds) {
  // In the air there is no grip, thrust or steering.
  if (vehicle.Tracks->ContactCount() == 0) return;
  Rigidbody& body = *vehicle.Body->Rigidbody;
  Ref<Transform> transform = body.GetTransform();
  Quaternion rotation = transform->Rotation();
  Vector3 forward = rotation * Vector3::Forward, right = rotation * Vector3::Right, up = rotation * Vector3::Up;
  GroundMotion ground = FindGroundMotion(*vehicle.Tracks);
  float slope = SlopeFactor(up.Y);

  // Measured against the ground, so that a vehicle standing on a moving one is carried along
  // instead of braked.
  Vector3 relative = body.Velocity() - ground.Velocity;
  float forwardSpeed = Vector3::Dot(relative, forward);
  float sideways = Vector3::Dot(relative, right);
  float most = slope * vehicle.Handling->SideGrip * seconds;
  // Removes sideways speed by `most` per step without reversing it. With a SideGrip of 10 on level
  // ground and a step of 0.02 s, 1 m/s of sliding drops to 0.8.
  float kept = sideways - Mathf::Clamp(sideways, -most, most);
  PhysicsUtil::SetVelocitySafe(body, body.Velocity() + (kept - sideways) * right);

  Vector3 spin = SteerAndThrust(vehicle, seconds, ground.Spin, forwardSpeed, slope * 1.2f);

  Vector3 local = transform->InverseTransformDirection(body.AngularVelocity()).Normalized();
  float wanted = vehicle.Chassis->TurnAxis;
  if (std::fabs(wanted) > 0 && Mathf::Sign(local.Y) != Mathf::Sign(wanted)) {
    // While the hull still rotates against the driver's wish, this gives an extra push the other
    // way: at 0.02 s, up to 0.24 radians/s in a step. The ground's spin was already used above, so
    // the change affects just the sum below.
    ground.Spin -= transform->TransformDirection({0, local.Y * Mathf::Clamp01(seconds * 0.2f * 60), 0});
  }
  // The spin was calculated relative to the ground, so the ground's own spin is added back.
  PhysicsUtil::SetAngularVelocitySafe(body, spin + ground.Spin);
  if (vehicle.Chassis->EffectiveTurnAxis == 0) return;
  if (auto pushOff = body.GetComponent<PushOff>()) pushOff->GiveWay(body, seconds);
}

/// Returns the hull's new angular velocity, relative to the ground.
Vector3 ChassisPhysicsSystem::SteerAndThrust(ChassisNode& vehicle, float seconds, const Vector3& groundSpin,
                                             float forwardSpeed, float grip) {
  Rigidbody& body = *vehicle.Body->Rigidbody;
  Quaternion rotation = body.Rotation();
  Vector3 up = rotation * Vector3::Up;
  float maxTurn = vehicle.Limits->MaxTurnSpeed * Mathf::Deg2Rad;
  Vector3 spin = body.AngularVelocity() - groundSpin;
  float yaw = Vector3::Dot(spin, up);
  Vector3 force = rotation * Vector3::Forward * ThrustPerRay(vehicle, seconds, forwardSpeed);
  EachRay(*vehicle.Tracks, [&](const SuspensionRay& ray) { ApplyRayThrust(vehicle, ray, force); });
  // Replaces just the part of the spin around the hull's up axis; pitch and roll stay as the
  // suspension left them.
  return spin + up * (TurnRate(vehicle, seconds, maxTurn, yaw, grip) - yaw);
}

// Works out the change of speed for this step, turns it into an acceleration and then into a force
// for a single ray. A positive speed is forward.
float ChassisPhysicsSystem::ThrustPerRay(ChassisNode& vehicle, float seconds, float speed) {
  float limit = vehicle.Limits->MaxSpeed;
  float acceleration = vehicle.Speed->Acceleration;
  float move = vehicle.Chassis->EffectiveMoveAxis;
  float change;
  if (move != 0) {
    // Input against the current motion brakes, with its own acceleration. Without input, the
    // vehicle slows down at the normal one.
    if (speed * move < 0) acceleration = vehicle.Handling->BrakeAcceleration;
    change = acceleration * move * seconds;
  } else {
    change = Slowing(speed, acceleration * seconds);
  }
  float target = Mathf::Clamp(speed + change, -limit, limit);
  change = target - speed;
  if (limit > 0) {  // the thrust decreases towards the speed limit
    float left = Mathf::Clamp01(1 - std::fabs(speed / limit));
    // Weakens thrust in the direction of motion only, so braking keeps its full strength. At 9 m/s
    // with a limit of 12, a quarter remains.
    if (left < 1 && static_cast<float>(MathUtil::Sign(speed)) * move > 0) change *= left;
  }
  acceleration = change / seconds;
  // Keeps the vehicle from creeping through the upper half of its speed range. At 11 m/s with a
  // limit of 12, an acceleration of 8 has shrunk to about 0.67 and is raised to 4.
  if (std::fabs(acceleration) < 4 && std::fabs(target) > 0.5f * limit) {
    acceleration = 4.0f * static_cast<float>(MathUtil::DeadZoneSign(acceleration, 0.1f));
  }
  float rays = static_cast<float>(2 * vehicle.Config->RaysPerTrack);
  float left = static_cast<float>(vehicle.Tracks->Left.ContactCount);
  float touching = static_cast<float>(vehicle.Tracks->ContactCount());
  float thrust = ((rays - left) * 0.42f + touching) * vehicle.Body->Rigidbody->Mass() * acceleration / rays;
  // SteerAndThrust applies the force once per ray, so it is divided among the touching ones. The
  // test avoids a division by 0.
  return touching > 0 ? thrust / touching : thrust;
}

void ChassisPhysicsSystem::ApplyRayThrust(ChassisNode& vehicle, const SuspensionRay& ray, const Vector3& force) {
  // Ground of 60 degrees or steeper gives no thrust. The share of such a ray is lost, not passed
  // on to the others.
  bool isLevel = ray.HasContact && ray.Hit.Normal.Normalized().Y > Cos60;
  if (isLevel) PhysicsUtil::AddForceAtPositionSafe(*vehicle.Body->Rigidbody, force, ray.WorldOrigin);
}

float ChassisPhysicsSystem::TurnRate(ChassisNode& vehicle, float seconds, float maxTurn, float yaw, float grip) {
  const TracksComponent& tracks = *vehicle.Tracks;
  // With contact on one track only, the vehicle reaches half of its turning speed.
  float stand = tracks.Left.ContactCount > 0 && tracks.Right.ContactCount > 0 ? 1 : 0.5f;
  float acceleration = vehicle.Handling->TurnAcceleration;
  float turn = vehicle.Chassis->EffectiveTurnAxis;
  float change;
  if (turn != 0) {
    if (yaw * turn < 0) acceleration = vehicle.Handling->CounterTurnAcceleration;
    // With a TurnAcceleration of 130, a grip of 1.2 and a step of 0.02 s, full input changes the
    // rate by about 3.1 degrees/s.
    change = acceleration * Mathf::Deg2Rad * turn * grip * seconds;
    // Applies at full reverse only. This flag comes from the configuration; the player's option of
    // the same name has already flipped the axis in ReadDriveInput, so with both set the two
    // cancel out.
    if (vehicle.Chassis->EffectiveMoveAxis == -1 && vehicle.Config->InvertTurnInReverse) change = -change;
  } else {
    change = Slowing(yaw, acceleration * Mathf::Deg2Rad * grip * seconds);
  }
  // Also cuts an excessive rotation, for example after a collision, down to the limit in one step.
  return Mathf::Clamp(yaw + change, -maxTurn * stand, maxTurn * stand);
}

/// Prevents the vehicle from sliding down a slope, by removing the part of gravity that acts along the ground.
void ChassisPhysicsSystem::SlopeHoldStep(ChassisNode& vehicle) {
  // Half of the rays is rounded down: 2 of 5 are enough. One such track will do.
  auto stands = [](const Track& track) { return track.ContactCount >= static_cast<int>(track.Rays.size()) / 2; };
  if (!stands(vehicle.Tracks->Left) && !stands(vehicle.Tracks->Right)) return;
  Rigidbody& body = *vehicle.Body->Rigidbody;
  Vector3 up = body.GetTransform()->Up(), gravity = Physics::Gravity();
  float along = Vector3::Dot(up, gravity);
  if (std::fabs(along) > gravity.Magnitude() * Cos45) {
    // `up * along` is the part of gravity along the hull's up axis; subtracting gravity leaves the
    // opposite of the rest. Tilted by 30 degrees with gravity of 10, this cancels 5 m/s² of
    // sliding. From 45 degrees on, the test above fails and the vehicle can slide.
    PhysicsUtil::AddForceSafe(body, (up * along - gravity) * body.Mass());
  }
}

}  // namespace game
