/*
 * Declares a system with three fixed-step handlers for vehicle physics, and the two node types
 * that select the vehicles they work on.
 */
#pragma once

#include "framework/system.h"
#include "platform/physics/rigidbody.h"

namespace game {

struct BodyCollidersComponent;
struct ControlEnabledComponent;
struct GhostComponent;
struct PartsShownMarker;
struct RigidbodyComponent;

/// Lets vehicles push each other, turn away from the corners of walls, and roll back onto their tracks.
class VehicleContactSystem : public EntityLookup {
 public:
  // Ghosts are left out on both sides of a contact, as `others` uses this node too.
  struct VehicleNode : Node {
    Has<RigidbodyComponent> Body;
    Has<BodyCollidersComponent> Colliders;
    Has<PartsShownMarker> IsThere;
    Lacks<GhostComponent> IsSolid;
  };
  // Does not exclude ghosts: with control enabled, they are turned from corners and righted as
  // well.
  struct DrivenNode : Node {
    Has<RigidbodyComponent> Body;
    Has<BodyCollidersComponent> Colliders;
    Has<ControlEnabledComponent> Control;
  };

  VehicleContactSystem();
  void ResolveVehicleContacts(FixedUpdateEvent&, VehicleNode& vehicle, All<NodeList<VehicleNode>> others);
  void DeflectFromWallCorner(FixedUpdateEvent&, DrivenNode& vehicle);
  void RightVehicle(FixedUpdateEvent&, DrivenNode& vehicle);

 private:
  static bool WallAhead(const Vector3& origin, const Vector3& direction, float length);
  static bool TryRightingTorque(Rigidbody& body, const Vector3& axis, const Vector3& torque);
};

}  // namespace game
