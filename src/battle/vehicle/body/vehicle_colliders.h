#pragma once

#include "framework/component.h"
#include "platform/physics/collider.h"

namespace game {

struct ChildNotFoundException : Error {
  ChildNotFoundException(const Ref<Object>& parent, std::string childName);
  Ref<Object> Parent;
  std::string ChildName;
};

/// Finds the collider parts of a vehicle's body by the names of their objects.
class VehicleColliders : public Behaviour {
 public:
  float HeightShare = 0.82f, Margin = 0.1f;
  FIELDS(Behaviour, HeightShare, Margin)

  /// Names of objects: the box around the hull, the parent of the parts that touch the ground, the zone, the part that
  /// touches other vehicles, the parts that shots hit, the turret.
  static constexpr std::array<std::string_view, 6> Names{"Bounds", "GroundParts", "Zone", "Body", "Target", "Turret"};

  static Ref<GameObject> FindChild(const Ref<GameObject>& root, std::string_view name);  // ignores upper and lower case
  static Ref<BoxCollider> BoundsCollider(const Ref<GameObject>& root);
  static Vector3 BoundsCentre(const Ref<GameObject>& root);                   // in world space
  static Ref<Collider> PartCollider(const Ref<GameObject>& root, int index);  // index 2 to 4 in `Names`
  static void DisableBoundsCollider(const Ref<GameObject>& root);
};

struct BodyCollidersComponent : PlainComponent {
  Ref<BoxCollider> BoundsCollider;
  Ref<Collider> MainPartCollider;                 // collides with other vehicles
  Ref<Collider> SecondPartCollider;               // the zone that ghosts have to leave before they become solid
  std::vector<Ref<GameObject>> NamedPartObjects;  // hit by shots
  std::vector<Ref<GameObject>> AllPartObjects;    // all objects with a mesh collider
  std::vector<Ref<Collider>> GroupParts;          // touch the ground
  Vector3 LocalExtents;
  FIELDS(PlainComponent, BoundsCollider, MainPartCollider, SecondPartCollider, NamedPartObjects, AllPartObjects,
         GroupParts, LocalExtents)

  Vector3 BoundsCentre() const;  // in world space; the same point as `MovementState::Position`
};

}  // namespace game
