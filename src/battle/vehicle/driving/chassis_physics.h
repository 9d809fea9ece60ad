/*
 * Declares the simulation of tracked vehicles, with the nodes that decide which vehicles its
 * handlers receive. Setup, jumps and ghost changes arrive as events of their own, while the
 * driving itself runs from `FixedStep`. The class has no data fields per vehicle: state such as
 * tracks, speed limits and steppers lives in components, and the private steps get it through the
 * node they are given. The components are only forward-declared here, so code that reads their
 * members has to include their full definitions.
 */
#pragma once

#include "framework/system.h"

namespace game {

struct BodyCollidersComponent;
struct ChassisComponent;
struct ChassisConfigComponent;
struct ChassisMassComponent;
struct ControlEnabledComponent;
struct DriveInputComponent;
struct GhostComponent;
struct HandlingConfigComponent;
struct MovementSnappedEvent;
struct PartsShownMarker;
struct RayCastRateComponent;
struct RigidbodyComponent;
struct SpeedConfigComponent;
struct SpeedLimitComponent;
struct SpeedLimitSteppersComponent;
struct SteeringOptionComponent;
struct SuspensionDampingComponent;
struct TracksComponent;
class IInputService;
class LaunchVelocity;
class SuspensionRay;

/// Drives tracked vehicles: input, speed limits, suspension, grip, thrust, turning, and standing on slopes.
class ChassisPhysicsSystem : public EntityLookup {
 public:
  // Does not ask for `ChassisComponent` or `TracksComponent`, which `ChassisNode` needs.
  // `FixedStep` therefore cannot get a vehicle before both exist.
  struct SetUpNode : Node {
    Has<RigidbodyComponent> Body;
    Has<ChassisConfigComponent> Config;
    Has<BodyCollidersComponent> Colliders;
    Has<SpeedConfigComponent> Speed;
    Has<ChassisMassComponent> Mass;
    Has<SuspensionDampingComponent> Damping;
  };
  struct SteppersNode : Node {
    Has<SpeedLimitSteppersComponent> Steppers;
  };
  struct SpeedNode : Node {
    Has<SpeedConfigComponent> Speed;
  };
  struct GhostNode : Node {
    Has<GhostComponent> Ghost;
  };
  struct TracksNode : Node {
    Has<TracksComponent> Tracks;
  };
  struct ChassisNode : Node {
    Has<RigidbodyComponent> Body;
    Has<ChassisConfigComponent> Config;
    Has<ChassisComponent> Chassis;
    Has<SpeedConfigComponent> Speed;
    Has<SpeedLimitComponent> Limits;
    Has<TracksComponent> Tracks;
    Has<SpeedLimitSteppersComponent> Steppers;
    Has<HandlingConfigComponent> Handling;
    Has<RayCastRateComponent> CastRate;
    Has<PartsShownMarker> IsThere;
  };
  struct PreciseCastNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct LaunchNode : Node {
    Has<LaunchVelocity> Launch;
  };
  // Needs the driver's input and the enabled control together. A vehicle that has a driver but no
  // control does not match.
  struct InputAllowedNode : Node {
    Has<DriveInputComponent> Driver;
    Has<ControlEnabledComponent> Control;
  };
  struct SteeringNode : Node {
    Has<SteeringOptionComponent> Option;
  };

  ChassisPhysicsSystem();
  void SetUpChassis(ComponentAddedEvent&, SetUpNode& vehicle);
  void ResetSpeedLimits(MovementSnappedEvent&, SteppersNode& vehicle, Self<SpeedNode> config);
  // Asks only for the tracks, so a jump also reaches vehicles that have no steppers or that
  // `FixedStep` does not match at the moment.
  void SettleTracks(MovementSnappedEvent&, TracksNode& vehicle);
  // This handler and the next one run when the ghost component comes and goes, not in every step.
  // Tracks that are built in between have to get their mask in another way.
  void UseNormalRayMask(ComponentAddedEvent&, GhostNode&, Self<TracksNode> vehicle);
  void UseAlternateRayMask(ComponentRemovedEvent&, GhostNode&, Self<TracksNode> vehicle);
  void FixedStep(FixedUpdateEvent& event, ChassisNode& vehicle, Self<Optional<PreciseCastNode>> precise,
                 Self<Optional<LaunchNode>> launch, Self<Optional<InputAllowedNode>> inputAllowed,
                 All<SteeringNode> steering);

  static inline Injected<IInputService> InputService;

 private:
  // The rays of the tracks keep a `shared_ptr` to this chassis component and read its spring
  // coefficient in each step. It has to be the component that the vehicle uses, not a copy.
  void BuildTracks(SetUpNode& vehicle, std::shared_ptr<ChassisComponent> chassis);
  void ReadDriveInput(ChassisNode& vehicle, bool isAllowed, const SteeringOptionComponent& option);
  static void GateControl(ChassisNode& vehicle);
  // `launch` is a pointer because the launch node is optional in `FixedStep`.
  static void CapSpeed(ChassisNode& vehicle, const LaunchVelocity* launch);
  static void DriveStep(ChassisNode& vehicle, float seconds);
  static Vector3 SteerAndThrust(ChassisNode& vehicle, float seconds, const Vector3& groundSpin, float forwardSpeed,
                                float grip);
  static float ThrustPerRay(ChassisNode& vehicle, float seconds, float speed);
  static void ApplyRayThrust(ChassisNode& vehicle, const SuspensionRay& ray, const Vector3& force);
  static float TurnRate(ChassisNode& vehicle, float seconds, float maxTurn, float yaw, float grip);
  static void SlopeHoldStep(ChassisNode& vehicle);
};

/// Chassis settings that a scene can contain. The game does not use them.
struct ChassisSettingsBehaviour : Behaviour {
  // With these defaults `Span()` gives 0.25 - 0.1 = 0.15. Nothing keeps `Low` below `High`, so the
  // span can be negative.
  float Low = 0.1f;
  int Count = 5;
  float Middle = 0.5f, High = 0.25f;
  FIELDS(Behaviour, Low, Count, Middle, High)

  float Span() const { return High - Low; }
};

}  // namespace game
