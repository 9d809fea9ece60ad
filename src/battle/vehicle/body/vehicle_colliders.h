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

  /// The box around the hull, the parent of parts that meet the ground, the zone, what meets other vehicles, what is
  /// shot at, the turret.
  static constexpr std::array<std::string_view, 6> Names{"Bounds", "GroundParts", "Zone", "Body", "Target", "Turret"};

  static Ref<GameObject> FindChild(const Ref<GameObject>& root, std::string_view name);  // in any letter case
  static Ref<BoxCollider> BoundsCollider(const Ref<GameObject>& root);
  static Vector3 BoundsCentre(const Ref<GameObject>& root);                   // in the world
  static Ref<Collider> PartCollider(const Ref<GameObject>& root, int index);  // 2 to 4
  static void DisableBoundsCollider(const Ref<GameObject>& root);
};

struct BodyCollidersComponent : PlainComponent {
  Ref<BoxCollider> BoundsCollider;
  Ref<Collider> MainPartCollider;                 // meets other vehicles
  Ref<Collider> SecondPartCollider;               // the zone that a ghost must have left
  std::vector<Ref<GameObject>> NamedPartObjects;  // are shot at
  std::vector<Ref<GameObject>> AllPartObjects;    // of the visible shape
  std::vector<Ref<Collider>> GroupParts;          // meet the ground
  Vector3 LocalExtents;
  FIELDS(PlainComponent, BoundsCollider, MainPartCollider, SecondPartCollider, NamedPartObjects, AllPartObjects,
         GroupParts, LocalExtents)

  Vector3 BoundsCentre() const;  // in the world: the point that movement states speak of
};

}  // namespace game
