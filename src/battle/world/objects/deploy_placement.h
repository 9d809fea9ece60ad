#pragma once

#include "battle/world/objects/ground_object.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Finds the place ahead of a vehicle where something can be put down. Lengths in metres.
struct DeployPlacement {
  static constexpr float ProbeDepth = 3, ProbeDistance = 7.3f;

  static Vector3 ProbePoint(const Transform& vehicle);
  static bool FindGroundAhead(const Transform& vehicle, RaycastHit& result);
  static bool HasGroundAhead(const Transform& vehicle);
  static std::shared_ptr<PlacementPoseComponent> ComputePose(const Transform& vehicle);  // in the air without ground

  static void MarkAvailable(IEntity& entity);
  static void MarkUnavailable(IEntity& entity);

 private:
  static bool RefineWithSideRays(bool found, const RaycastHit& hit, const Vector3& origin, RaycastHit& result);
  static bool CompareWithRaisedProbe(const Transform& vehicle, bool found, const RaycastHit& hit, RaycastHit& result);
};

// Whether the player can use a module now: the module's entity has one of these.
struct AvailableMarker : PlainComponent {};
struct UnavailableMarker : PlainComponent {};

// What decides it: the server gives a module one of these. All belong to their vehicle's group.

struct NeedsGroundAhead : PlainComponent, SharedMarker {};
struct NeedsCharge : PlainComponent, SharedMarker {
  float Threshold = 0;  // of its WeaponCharge
  FIELDS(PlainComponent, Threshold)
};
struct NeedsChargeOrReserve : PlainComponent, SharedMarker {
  float Threshold = 0, Reserve = 0;
  FIELDS(PlainComponent, Threshold, Reserve)
};
struct NeedsChargesOrObjects : PlainComponent, SharedMarker {
  float Charges = 0;
  int Limit = 0;  // more objects than these also do
  std::vector<std::shared_ptr<IEntity>> Objects;
  FIELDS(PlainComponent, Charges, Limit, Objects)
};
/// How long the player has been using it; starts anew whenever it is not available.
struct DeployProgress : PlainComponent, SharedMarker {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

}  // namespace game
