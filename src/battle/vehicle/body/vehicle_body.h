#pragma once

#include "content/assets/optional_asset.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/collider.h"
#include "platform/physics/rigidbody.h"

namespace game {

struct RigidbodyComponent : PlainComponent {
  Ref<platform::Rigidbody> Rigidbody;
  FIELDS(PlainComponent, Rigidbody)

  Ref<platform::Transform> Transform() const { return Rigidbody->GetTransform(); }
};

/// The object with the rigid body. The colliders and the turret are below it.
struct BodyObjectComponent : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};
/// The child of the body's object that has the box collider around the hull.
struct BoundsObjectComponent : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};
struct BodyPrefabComponent : LoadedPrefabComponent {};

// On the hull's prefab: physics materials that replace those of the body's prefab.
class BodyMaterialComponent : public Behaviour, public IComponent {
 public:
  Ref<PhysicMaterial> Material;
  FIELDS(Behaviour, Material)
};
class TrackMaterialsComponent : public Behaviour, public IComponent {
 public:
  Ref<PhysicMaterial> Track, Hull;
  FIELDS(Behaviour, Track, Hull)
};

// The names of the prefabs for a vehicle and for a weapon, from the server.
struct VehiclePartsComponent : PlainComponent, SharedMarker {
  std::string Body, Hull, TurretView;
  FIELDS(PlainComponent, Body, Hull, TurretView)
};
struct WeaponPartsComponent : PlainComponent, SharedMarker {
  std::string Turret;
  FIELDS(PlainComponent, Turret)
};

/// The greatest speed at which the physics separates overlapping vehicles, in m/s.
inline constexpr float DefaultDepenetrationVelocity = 5;

/// To the vehicle: its body exists, so its colliders can be set up.
struct BodySetUpEvent : EcsEvent {};
/// To the vehicle and its weapons: all their objects are combined and can be shown.
struct PartsCombinedEvent : EcsEvent {};

/// Sets the centre of mass and the inertia of a solid box.
void SetBoxInertia(Rigidbody& body, const Vector3& size, const Vector3& centre);
Vector3 BodyPositionFromCentre(const Vector3& position, const Ref<GameObject>& vehicle, const Vector3& offset);
Vector3 BoundsCentreOf(const Ref<GameObject>& vehicle);  // in world space

}  // namespace game
