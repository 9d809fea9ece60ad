/*
 * Creates the physical bodies of vehicles step by step, as their components arrive. Named prefabs
 * are requested first; a body prefab and a chassis configuration together lead to an inactive body
 * with a rigidbody. A delayed BodySetUpEvent has its colliders found, after which the inertia is
 * set and BoundsObjectComponent is added, for which the combining of the parts waits. Another
 * delayed event then has the combined vehicle shown. Entities without a chassis or vehicle group
 * take a shorter path, and bodies are held still while there is no map.
 */
#include "battle/vehicle/body/vehicle_body.h"

#include "battle/vehicle/body/body_state_history.h"
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/vehicle/sync/movement.h"
#include "content/assets/optional_asset.h"
#include "framework/system.h"
#include "model/battle/battle.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/companion.h"
#include "model/vehicle/model_objects.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(VehiclePartsComponent);
REGISTER(WeaponPartsComponent);
REGISTER(BodyPrefabComponent);
REGISTER(BodyMaterialComponent);
REGISTER(TrackMaterialsComponent);

// Throws ArgumentError if the asset is not a game object.
static Ref<GameObject> InstantiatePrefab(const LoadedAssetComponent& prefab) {
  return Object::Instantiate(Ref<GameObject>(dynamic_cast<GameObject*>(prefab.Asset.Pointer())));
}

namespace {

struct BodyCopyDueEvent : EcsEvent {};

/// Creates the bodies of vehicles from their prefabs, and schedules the next steps of the set-up.
class VehicleBodySystem : public EntityLookup {
 public:
  struct PrefabNode : Node {
    Has<BodyPrefabComponent> Prefab;
    Has<ChassisConfigComponent> Chassis;
    // SetUpBody adds this component itself, so it creates one body, not a second.
    Lacks<RigidbodyComponent> IsNew;
  };
  struct StandingPrefabNode : Node {
    Has<BodyPrefabComponent> Prefab;
    Lacks<ChassisConfigComponent> Stands;
    Lacks<VehicleGroupComponent> IsNoVehicle;  // a vehicle waits for its chassis configuration instead
  };
  struct StandingBodyNode : Node {
    Has<BodyObjectComponent> Object;
    Lacks<ChassisConfigComponent> Stands;
    Lacks<VehicleGroupComponent> IsNoVehicle;
  };
  // Has no conditions. PrefabNode no longer fits once the rigidbody has been added, so the delayed
  // event is attached to the entity through this node.
  struct VehicleNode : Node {};
  struct CombinedNode : Node {
    Has<CombinedPartsComponent> Parts;
  };
  struct WeaponNode : Node {
    Has<WeaponPartsComponent> Parts;
  };
  struct CompanionNode : Node {
    Has<CompanionAnchorComponent> Anchor;
  };

  VehicleBodySystem() {
    On<&VehicleBodySystem::SetUpBody>();
    On<&VehicleBodySystem::ScheduleBodyCopy>();
    On<&VehicleBodySystem::SchedulePairEvent>();
    On<&VehicleBodySystem::LinkEntities>();
    On<&VehicleBodySystem::StoreEventValue>();
    On<&VehicleBodySystem::WrapComponentValue>();
  }

  void SetUpBody(ComponentAddedEvent&, PrefabNode& vehicle, Self<VehicleNode> follower) {
    const Ref<Object>& prefab = vehicle.Prefab->Asset;
    if (prefab && !dynamic_cast<GameObject*>(prefab.Pointer())) {
      throw InvalidCastError(prefab->ToText() + " is not a game object");
    }
    Ref<GameObject> body = InstantiatePrefab(*vehicle.Prefab);
    // Stays inactive until the combined parts are shown, so the body does not fall or collide
    // while its layers and inertia are still missing.
    body->SetActive(false);
    // An entity that already has the component keeps it and only gets the new object.
    if (auto* known = vehicle.Entity->TryGetComponentOf<BodyObjectComponent>()) {
      known->GameObject = body;
    } else {
      vehicle.Entity->AddComponentOf<BodyObjectComponent>([&](auto& object) { object.GameObject = body; });
    }
    Ref<Rigidbody> rigidbody = ConfigureRigidbody(body);
    vehicle.Entity->AddComponentOf<RigidbodyComponent>([&](auto& component) { component.Rigidbody = rigidbody; });
    // Puts the whole body on one neutral layer. The colliders get their own layers when
    // BodySetUpEvent has been handled.
    PhysicsUtil::SetLayerRecursively(body, ObjectLayers::Unseen);
    // Keeps the low 32 bits of the id, so 0x100000005 becomes 5. The history uses the number only
    // in its log messages.
    body->AddComponent<BodyStateHistory>()->Init(rigidbody, body->GetTransform(), vehicle.Entity->Id() & 0xFFFFFFFF);
    NewEventOfType<BodySetUpEvent>().AttachNode(*follower).ScheduleDelayed(0.3f);
  }

  // These are starting values. The chassis sets the mass later, SetUpInertia raises the collision
  // detection mode from 1 to 2, and GroundWaitSystem can make the body kinematic.
  static Ref<Rigidbody> ConfigureRigidbody(const Ref<GameObject>& object) {
    Ref<Rigidbody> body = object->AddComponent<Rigidbody>();
    body->SetMass(1100);
    body->LinearDamping = 0;
    body->AngularDamping = 0.05f;
    body->UseGravity = true;
    body->IsKinematic = false;
    body->Interpolation = 1;           // interpolated between two steps
    body->CollisionDetectionMode = 1;  // continuous
    body->SleepThreshold = 0.1f;
    return body;
  }

  /// Schedules the body of an entity that does not drive. The entity can be removed before the event.
  void ScheduleBodyCopy(ComponentAddedEvent&, StandingPrefabNode& node) {
    NewEventOfType<BodyCopyDueEvent>().AttachNode(node).ScheduleDelayed(0.3f);
  }
  // Unlike SetUpBody, this adds no rigidbody and leaves the body active, since the entity only
  // stands in its place.
  void StoreEventValue(BodyCopyDueEvent&, StandingPrefabNode& node) {
    Ref<GameObject> body = InstantiatePrefab(*node.Prefab);
    node.Entity->AddComponentOf<BodyObjectComponent>([&](auto& object) { object.GameObject = body; });
  }
  void WrapComponentValue(ComponentAddedEvent&, StandingBodyNode& node) {
    // A model that the entity already has is taken off first, so that the body takes its place.
    node.Entity->RemoveComponentIfPresent<SceneObjectComponent>();
    node.Entity->AddComponentOf<SceneObjectComponent>([&](auto& model) { model.GameObject = node.Object->GameObject; });
    // With a root, the body is placed like other battle objects, and destroyed with its entity.
    node.Entity->RemoveComponentIfPresent<SpawnedRootComponent>();
    node.Entity->AddComponent(std::make_shared<SpawnedRootComponent>(node.Object->GameObject));
    // Such an entity has no guns to be combined with, so it never reaches Show and gets the marker
    // directly.
    node.Entity->AddComponentIfAbsent<PartsShownMarker>();
  }

  // Adding CombinedPartsComponent is the trigger. The event is attached to the vehicle and its
  // weapons, and its handlers link and show the parts after a delay of 0.2.
  void SchedulePairEvent(ComponentAddedEvent&, CombinedNode& vehicle,
                         Joined<VehicleGroupComponent, NodeList<WeaponNode>> weapons) {
    NewEventOfType<PartsCombinedEvent>().AttachNode(vehicle).AttachNodes(weapons).ScheduleDelayed(0.2f);
  }

  // Attaches both the companion and the owner named by its anchor, so that a handler of the event
  // can reach the two together.
  void LinkEntities(ComponentAddedEvent&, CompanionNode& companion) {
    NewEventOfType<CompanionLinkedEvent>().AttachNode(companion).Attach(companion.Anchor->Owner).ScheduleDelayed(0.2f);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, VehicleBodySystem);

namespace {

/// Sets the inertia and the physics materials of bodies.
class VehicleInertiaSystem : public EntityLookup {
 public:
  struct BodyNode : Node {
    Has<RigidbodyComponent> Body;
    Has<BodyCollidersComponent> Colliders;
  };
  struct BodyMaterialNode : Node {
    Has<BodyCollidersComponent> Colliders;
    Has<BodyMaterialComponent> Material;
  };
  struct TrackMaterialsNode : Node {
    Has<BodyCollidersComponent> Colliders;
    Has<TrackMaterialsComponent> Materials;
  };
  struct RigidbodyNode : Node {
    Has<RigidbodyComponent> Body;
  };

  VehicleInertiaSystem() {
    OnLate<&VehicleInertiaSystem::SetUpInertia>();  // after the chassis has set the mass
    On<&VehicleInertiaSystem::ApplyBodyMaterial>();
    On<&VehicleInertiaSystem::ApplyTrackMaterials>();
    On<&VehicleInertiaSystem::WakeBody>();
  }

  // Needs the rigidbody from SetUpBody and the colliders from BodySetUpEvent, whichever is added
  // last. SetBoxInertia reads the mass, so the result would be wrong if the mass were changed
  // afterwards without another call.
  void SetUpInertia(ComponentAddedEvent&, BodyNode& vehicle) {
    Rigidbody& body = *vehicle.Body->Rigidbody;
    const Ref<BoxCollider>& box = vehicle.Colliders->BoundsCollider;
    SetBoxInertia(body, box->Size, box->Center);
    // This completes the set of components that the combining of the parts waits for, so it
    // follows the inertia.
    vehicle.Entity->AddComponentOf<BoundsObjectComponent>(
        [&](auto& bounds) { bounds.GameObject = box->GetGameObject(); });
    body.MaxDepenetrationVelocity = DefaultDepenetrationVelocity;
    body.CollisionDetectionMode = 2;  // continuous, also against moving bodies
    body.WakeUp();
  }

  void ApplyBodyMaterial(ComponentAddedEvent&, BodyMaterialNode& vehicle) {
    for (const Ref<Collider>& part : vehicle.Colliders->GroupParts) part->Material = vehicle.Material->Material;
  }
  // Writes the same group parts as ApplyBodyMaterial. If an entity has both kinds of material, the
  // handler that runs last decides. The main part gets its material only here.
  void ApplyTrackMaterials(ComponentAddedEvent&, TrackMaterialsNode& vehicle) {
    for (const Ref<Collider>& part : vehicle.Colliders->GroupParts) part->Material = vehicle.Materials->Track;
    vehicle.Colliders->MainPartCollider->Material = vehicle.Materials->Hull;
  }
  // A sleeping body is not simulated, so after a snap it could stay where it was put, even in the
  // air.
  void WakeBody(MovementSnappedEvent&, RigidbodyNode& vehicle) { vehicle.Body->Rigidbody->WakeUp(); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, VehicleInertiaSystem);

namespace {

/// Holds vehicles in their places while the battle has no map. Otherwise they would fall below the next map.
class GroundWaitSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<RigidbodyComponent> Body;
  };
  using MapNode = NodeWith<MapRootComponent>;
  using BattleNode = NodeWith<BattleComponent>;

  GroundWaitSystem() {
    On<&GroundWaitSystem::HoldAll>();
    On<&GroundWaitSystem::HoldNew>();
    On<&GroundWaitSystem::Release>();
  }
  void HoldAll(ComponentRemovedEvent&, MapNode&, All<NodeList<VehicleNode>> vehicles) {
    for (VehicleNode& vehicle : vehicles) Hold(vehicle, true);
  }
  // The battle is only a condition here. Together with HoldAll this covers both orders: vehicles
  // present when the map goes, and vehicles that arrive while there is none.
  void HoldNew(ComponentAddedEvent&, VehicleNode& vehicle, All<BattleNode>, All<NodeList<MapNode>> maps) {
    if (maps.empty()) Hold(vehicle, true);
  }
  void Release(ComponentAddedEvent&, MapNode&, All<NodeList<VehicleNode>> vehicles) {
    for (VehicleNode& vehicle : vehicles) Hold(vehicle, false);
  }

 private:
  static void Hold(VehicleNode& vehicle, bool isHeld) {
    // Gravity and forces do not move a kinematic body. The rigidbody can be null when its object
    // has already been destroyed.
    if (const Ref<Rigidbody>& body = vehicle.Body->Rigidbody) body->IsKinematic = isHeld;
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, GroundWaitSystem);

// Treats the body as a solid box of even density: the inertia about an axis is mass / 12 times the
// sum of the squares of the other two sides. For a mass of 1200 and a size of (2, 1, 4), the
// squares are (4, 1, 16) and the tensor is (17, 20, 5) * 100 = (1700, 2000, 500). The mass must be
// set before the call.
void SetBoxInertia(Rigidbody& body, const Vector3& size, const Vector3& centre) {
  body.SetCenterOfMass(centre);
  Vector3 squares = Vector3::Scale(size, size);
  body.SetInertiaTensor(Vector3(squares.Y + squares.Z, squares.X + squares.Z, squares.X + squares.Y) *
                        (body.Mass() / 12));
  // The sums above are taken along the body's own axes, so the tensor must not be rotated against
  // them.
  body.SetInertiaTensorRotation(Quaternion::Identity);
}

// Converts a position of the centre of the bounds into one for the body's origin. With a position
// of (10, 3, 5), a bounds centre of (0, 1, 0) and no offset, the result is (10, 2, 5). The centre
// is not rotated here.
Vector3 BodyPositionFromCentre(const Vector3& position, const Ref<GameObject>& vehicle, const Vector3& offset) {
  return position - BoundsCentreOf(vehicle) + offset;
}
Vector3 BoundsCentreOf(const Ref<GameObject>& vehicle) { return VehicleColliders::BoundsCentre(vehicle); }

namespace {

/// Requests the prefabs that the server names.
class VehiclePartsSystem : public EntityLookup {
 public:
  struct VehicleNode : Node {
    Has<VehiclePartsComponent> Parts;
  };
  struct WeaponNode : Node {
    Has<WeaponPartsComponent> Parts;
  };
  VehiclePartsSystem() {
    On<&VehiclePartsSystem::RequestVehicleParts>();
    On<&VehiclePartsSystem::RequestWeaponParts>();
  }

  // The template argument decides which component will hold the loaded asset. BodyPrefabComponent
  // is the one that starts the creation of the body.
  void RequestVehicleParts(ComponentAddedEvent&, VehicleNode& vehicle) {
    Request<BodyPrefabComponent>(vehicle, vehicle.Parts->Body);
    Request<ModelSourceComponent>(vehicle, vehicle.Parts->Hull);
    Request<ModelPrefabComponent>(vehicle, vehicle.Parts->TurretView);
  }
  void RequestWeaponParts(ComponentAddedEvent&, WeaponNode& weapon) {
    Request<ModelSourceComponent>(weapon, weapon.Parts->Turret);
  }

 private:
  template <class Answer>
  void Request(const Node& owner, const std::string& name) {
    // An empty name means that there is no such part, so nothing is requested and the component
    // does not arrive.
    if (!name.empty()) OptionalAsset::Request(*owner.Entity, name, ClassOf<Answer>());
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, VehiclePartsSystem);

}  // namespace game
