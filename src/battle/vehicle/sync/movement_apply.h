#pragma once

#include "battle/vehicle/sync/movement.h"
#include "framework/system.h"

namespace game {

struct BodyCollidersComponent;
struct BotBrain;
struct ChassisComponent;
struct DriveInputComponent;
struct PartsShownMarker;
struct RigidbodyComponent;
struct SceneObjectComponent;
struct TurretState;
class VehicleGroupComponent;

/// Moves vehicles to the places that the server sends. Each packet halves the difference. A vehicle jumps only if the
/// ground is in the way, or if its direction differs by more than `SnapAngle`.
class MovementApplySystem : public EntityLookup {
 public:
  static constexpr float SnapDistance = 5;  // metres
  static constexpr float SnapAngle = 60;    // degrees
  static constexpr Vector3 ProbeOffset{0, 0.2f, 0};

  struct BodyNode : Node {
    Has<RigidbodyComponent> Body;
    Has<BodyCollidersComponent> Colliders;
  };
  struct VehicleNode : BodyNode {
    Has<ChassisComponent> Chassis;
  };
  struct RemoteNode : VehicleNode {
    Lacks<DriveInputComponent> IsNotOwn;
    Lacks<BotBrain> IsNoBot;
  };
  struct SpawnNode : BodyNode {  // no ChassisComponent: replacing that component must not move the vehicle
    Has<SpawnMovementComponent> Spawn;
    Has<PartsShownMarker> IsThere;
  };
  struct TurretNode : Node {
    Has<TurretState> Turret;
    Has<SceneObjectComponent> Object;
  };
  using Guns = Joined<VehicleGroupComponent, NodeList<TurretNode>>;

  MovementApplySystem();
  void ReceivePacket(MovementReceivedEvent& event, RemoteNode& vehicle, Guns guns);
  void ReceivePartial(MovementPartReceivedEvent& event, RemoteNode& vehicle, Guns guns);
  void ApplyStoredMovement(ComponentAddedEvent&, SpawnNode& vehicle, Self<Optional<VehicleNode>> driven, Guns guns);

 private:
  void ApplyState(BodyNode& vehicle, const std::optional<MovementState>& state, bool forceSnap);
  void ApplyAxes(VehicleNode& vehicle, DriveAxes axes);
  void ApplyTurretAngle(Guns guns, std::optional<float> angle);
  void ApplyTurretAxis(Guns guns, float axis);
  bool IsPlausible(const MovementState& state);
  float SoundAxis(float axis);

  static bool Blend(BodyNode& vehicle, bool forceSnap, MovementState& state);
  static MovementState CaptureStateUncapped(BodyNode& vehicle);
  static bool PathClear(const Vector3& from, const Vector3& to);
  static bool OrientationDiffers(const Quaternion& a, const Quaternion& b);
  static MovementState Interpolate(const MovementState& a, const MovementState& b, float t);
};

}  // namespace game
