#pragma once

#include "battle/vehicle/sync/movement.h"
#include "framework/system.h"

namespace game {

struct BodyCollidersComponent;
struct BotBrain;
struct ChassisComponent;
struct ChassisControlChangedEvent;
struct ControlEnabledComponent;
struct DriveInputComponent;
struct PartsShownMarker;
struct RigidbodyComponent;
struct SceneObjectComponent;
struct SpeedLimitSteppersComponent;
struct TurretControlChangedEvent;
struct TurretState;
class VehicleGroupComponent;

/// Sends the movement of vehicles that this client controls: when it differs from the last sent state, at least every
/// two seconds, and when the server increases the revision in `MovementRevisionComponent`.
class MovementSender : public EntityLookup {
 public:
  struct SenderNode : Node {
    Has<MovementSendState> Sent;
    Has<ChassisComponent> Chassis;
    Has<RigidbodyComponent> Body;
    Has<MovementRevisionComponent> Revision;
    Has<BodyCollidersComponent> Colliders;
    Has<SpeedLimitSteppersComponent> Steppers;
  };
  struct OwnNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<DriveInputComponent> Driver;
  };
  struct BotNode : Node {
    Has<PartsShownMarker> IsThere;
    Has<BotBrain> Driver;
  };
  struct TurretNode : Node {
    Has<TurretState> Turret;
    Has<SceneObjectComponent> Object;
  };
  struct ControlNode : Node {
    Has<ControlEnabledComponent> Control;
  };
  using Guns = Joined<VehicleGroupComponent, NodeList<TurretNode>>;  // only the first gun's angle is sent

  MovementSender();
  void BeginSending(ComponentAddedEvent&, AnyOf<OwnNode, BotNode> vehicle);
  /// Continues if the vehicle also has another driver: a bot can drive the vehicle of an absent player.
  void EndSending(ComponentRemovedEvent&, AnyOf<OwnNode, BotNode> vehicle);
  void SendStateOnEvent(ChassisControlChangedEvent&, SenderNode& vehicle, Guns guns);
  void SendTurretOnEvent(TurretControlChangedEvent&, TurretNode&, Joined<VehicleGroupComponent, SenderNode> vehicle,
                         Guns guns);
  void SendAllOnEvent(ComponentAddedEvent&, ControlNode&, Self<SenderNode> vehicle, Guns guns);
  void NotifyAndSendAll(ComponentRemovedEvent&, ControlNode&, Self<SenderNode> vehicle, Guns guns);
  void CheckHeartbeat(FixedUpdateEvent&, SenderNode& vehicle, Guns guns);
  void CheckBodyLineOfSight(AfterFixedStepEvent&, SenderNode& vehicle, Guns guns);
  void CheckStateDrift(AfterFixedStepEvent&, SenderNode& vehicle, Guns guns);
  void StoreState(AfterFixedStepEvent&, SenderNode& vehicle);
  void ResetSendClock(MovementSnappedEvent&, SenderNode& vehicle);

  static MovementState CaptureState(SenderNode& vehicle);

 private:
  enum Parts { StatePart = 1, TurretPart = 2, AllParts = 3 };

  void Send(int parts, SenderNode& vehicle, Guns guns);
  bool SendPacket(const MovementPacket& packet, SenderNode& vehicle);
  static MovementState CaptureLive(SenderNode& vehicle);
  static bool HasDrifted(SenderNode& vehicle);
  void ReportBadFloats(const IEntity& vehicle);
};

}  // namespace game
