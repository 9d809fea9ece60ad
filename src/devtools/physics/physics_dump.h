#pragma once

#include "framework/system.h"

namespace platform {
class Collider;
}

namespace game {

struct BodyCollidersComponent;
struct DriveInputComponent;
struct MovementSnappedEvent;
struct RigidbodyComponent;
struct SpawnAreaBlocked;
struct SpawnMovementComponent;

struct FallReportedMarker : PlainComponent {};  // the fall was logged; removed when the vehicle is placed again

/// Sent to a vehicle shortly after it was placed at the target.
struct PositionCheckEvent : EcsEvent {
  Vector3 Target;
  FIELDS(EcsEvent, Target)
};

/// Logs the physical state of vehicles when they may fall through the map.
class PhysicsDump : public EntityLookup {
 public:
  static constexpr float FallSpeed = 30;     // in m/s; no map is high enough for this speed
  static constexpr float CheckDelay = 0.5f;  // seconds

  struct VehicleNode : Node {
    Has<RigidbodyComponent> Body;
    Has<BodyCollidersComponent> Colliders;
  };
  struct UnreportedNode : VehicleNode {
    Lacks<FallReportedMarker> IsUnreported;
  };
  struct OwnNode : VehicleNode {
    Has<DriveInputComponent> IsOwn;
  };
  struct SpawnNode : Node {
    Has<SpawnMovementComponent> Spawn;
  };
  struct OwnSpawnNode : OwnNode {
    Has<SpawnMovementComponent> Spawn;
  };
  struct BlockedNode : OwnSpawnNode {
    Has<SpawnAreaBlocked> IsBlocked;
  };
  struct OtherNode : VehicleNode {
    Lacks<DriveInputComponent> IsOther;
  };

  PhysicsDump();
  void OnFallCheck(FrameEvent& event, UnreportedNode& vehicle);
  void OnStateReport(MovementSnappedEvent& event, OwnNode& vehicle, Self<Optional<SpawnNode>> spawn);
  void OnDelayedCheck(MovementSnappedEvent& event, OwnSpawnNode& vehicle);
  void OnPositionCheck(PositionCheckEvent& event, VehicleNode& vehicle);
  void OnBodyPair(ComponentAddedEvent& event, BlockedNode& own, Each<All<OtherNode>> other);

  static std::string Describe(const VehicleNode& vehicle);  // a text of several lines
  static std::string DescribeCollider(const Ref<Collider>& collider);
  static std::string DescribeGround(const Vector3& position);
  static std::string DescribeMarkers(const IEntity& entity);
};

}  // namespace game
