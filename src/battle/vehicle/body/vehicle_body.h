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

/// The object that carries the body, its colliders and the turret.
struct BodyObjectComponent : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};
/// The one below it that carries the box around the hull.
struct BoundsObjectComponent : PlainComponent {
  Ref<platform::GameObject> GameObject;
  FIELDS(PlainComponent, GameObject)
};
struct BodyPrefabComponent : LoadedPrefabComponent {};

// On the hull's prefab: what its body is made of, where it is not the body's own material.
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

// The prefabs that the server names for a vehicle and for a weapon.
struct VehiclePartsComponent : PlainComponent, SharedMarker {
  std::string Body, Hull, TurretView;
  FIELDS(PlainComponent, Body, Hull, TurretView)
};
struct WeaponPartsComponent : PlainComponent, SharedMarker {
  std::string Turret;
  FIELDS(PlainComponent, Turret)
};

/// With which engine contacts push a vehicle out of others, in m/s.
inline constexpr float DefaultDepenetrationVelocity = 5;

/// The vehicle's body stands; its colliders can be set up.
struct BodySetUpEvent : EcsEvent {};
/// To the vehicle and its weapon: all their objects are joined and can be shown.
struct PartsCombinedEvent : EcsEvent {};

/// Centre of mass and inertia of a solid box.
void SetBoxInertia(Rigidbody& body, const Vector3& size, const Vector3& centre);
Vector3 BodyPositionFromCentre(const Vector3& position, const Ref<GameObject>& vehicle, const Vector3& offset);
Vector3 BoundsCentreOf(const Ref<GameObject>& vehicle);  // in the world

}  // namespace game
