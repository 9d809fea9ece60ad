#pragma once

#include "battle/world/objects/ground_object.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Finds a place for an object on the ground in front of a vehicle. Lengths are in metres.
struct DeployPlacement {
  static constexpr float ProbeDepth = 3, ProbeDistance = 7.3f;

  static Vector3 ProbePoint(const Transform& vehicle);
  static bool FindGroundAhead(const Transform& vehicle, RaycastHit& result);
  static bool HasGroundAhead(const Transform& vehicle);
  // Returns the pose of the new object. Without ground, the pose is in the air.
  static std::shared_ptr<PlacementPoseComponent> ComputePose(const Transform& vehicle);

  static void MarkAvailable(IEntity& entity);
  static void MarkUnavailable(IEntity& entity);

 private:
  static bool RefineWithSideRays(bool found, const RaycastHit& hit, const Vector3& origin, RaycastHit& result);
  static bool CompareWithRaisedProbe(const Transform& vehicle, bool found, const RaycastHit& hit, RaycastHit& result);
};

// Whether the player can use a module now. The module has one of these two markers.
struct AvailableMarker : PlainComponent {};
struct UnavailableMarker : PlainComponent {};

// Conditions for using a module. The server adds one of them to a module in the group of its vehicle.

struct NeedsGroundAhead : PlainComponent, SharedMarker {};
struct NeedsCharge : PlainComponent, SharedMarker {
  float Threshold = 0;  // the WeaponCharge has to be greater
  FIELDS(PlainComponent, Threshold)
};
struct NeedsChargeOrReserve : PlainComponent, SharedMarker {
  float Threshold = 0, Reserve = 0;
  FIELDS(PlainComponent, Threshold, Reserve)
};
struct NeedsChargesOrObjects : PlainComponent, SharedMarker {
  float Charges = 0;
  int Limit = 0;  // with more objects than this, the module needs no charges
  std::vector<std::shared_ptr<IEntity>> Objects;
  FIELDS(PlainComponent, Charges, Limit, Objects)
};
/// How far the player's use of a module has progressed. Restarts at 0 when the module is not available.
struct DeployProgress : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

}  // namespace game
