/*
 * Joins the separately created objects of a vehicle into one tree, shows it, and takes it apart
 * when the vehicle goes. Combine builds the tree under an inactive root and adds
 * CombinedPartsComponent. PartsCombinedEvent then leads through AttachLinks, Link and Show, and
 * PartsShownMarker tells other systems that the vehicle is visible. When CombinedPartsComponent is
 * removed, the root is either destroyed or handed to the map. A second system hangs extra prefabs
 * below the body for as long as the vehicle is shown.
 */
#include "battle/vehicle/body/combined_parts.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "content/assets/optional_asset.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"
#include "services/scene/scene_object_util.h"

namespace game {

namespace {

/// Combines the objects of a vehicle under one root, and shows them.
class PartCombineSystem : public EntityLookup {
 public:
  struct HullNode : Node {
    Has<BodyObjectComponent> Hull;
    Has<BoundsObjectComponent> Bounds;
    Has<SceneObjectComponent> Model;
    // Only waited for: Combine does not read it, but does not start before it is there.
    Has<AttachedPartComponent> TurretModel;
    // Combine adds this component, so a hull is combined once, and a gun that arrives afterwards
    // goes to AddTurret.
    Lacks<CombinedPartsComponent> IsLoose;
  };
  struct TurretNode : Node {
    Has<SceneObjectComponent> Turret;
    Has<WeaponPartsComponent> Weapon;
  };
  struct CombinedNode : Node {
    Has<CombinedPartsComponent> Parts;
    Has<BodyObjectComponent> Hull;
    Has<BoundsObjectComponent> Bounds;
  };
  // Show adds PartsShownMarker, so another PartsCombinedEvent does not link a visible vehicle a
  // second time.
  struct HiddenNode : CombinedNode {
    Lacks<PartsShownMarker> IsHidden;
  };
  struct RootNode : Node {
    Has<CombinedPartsComponent> Parts;
  };
  using Maps = All<NodeList<NodeWith<MapRootComponent>>>;

  // The order of the three event handlers matters: Link needs the EntityLink objects that
  // AttachLinks adds, and Show ends the hidden state on which the other two depend.
  PartCombineSystem() {
    On<&PartCombineSystem::CombineFromHull>();
    On<&PartCombineSystem::CombineFromTurret>();
    On<&PartCombineSystem::AddTurret>();
    On<&PartCombineSystem::AttachLinks>();
    On<&PartCombineSystem::Link>().After<&PartCombineSystem::AttachLinks>();
    On<&PartCombineSystem::Show>().After<&PartCombineSystem::Link>();
    On<&PartCombineSystem::ReleaseGuns>();
    On<&PartCombineSystem::ReleaseGun>();
    On<&PartCombineSystem::DestroyParts>();
  }

  // The parts arrive in any order, and the last one starts the combination. Further guns can be added later.
  void CombineFromHull(ComponentAddedEvent&, HullNode& hull, Joined<VehicleGroupComponent, NodeList<TurretNode>> guns) {
    // Combine names the root after guns[0], so a hull without a gun has to wait. CombineFromTurret
    // starts the work when the gun arrives.
    if (!guns.empty()) Combine(hull, guns);
  }
  void CombineFromTurret(ComponentAddedEvent&, TurretNode&, Joined<VehicleGroupComponent, HullNode> hull,
                         Joined<VehicleGroupComponent, NodeList<TurretNode>> guns) {
    Combine(*hull, guns);
  }
  void AddTurret(ComponentAddedEvent&, TurretNode& gun, Joined<VehicleGroupComponent, CombinedNode> vehicle) {
    Mount(*gun.Turret->GameObject, vehicle->Hull->GameObject);
    // A gun added to a hidden vehicle stays inactive until Show activates it with the others.
    gun.Turret->GameObject->SetActive(vehicle->Entity->HasComponentOf<PartsShownMarker>());
  }

  void AttachLinks(PartsCombinedEvent&, HiddenNode& vehicle) {
    vehicle.Bounds->GameObject->AddComponent<EntityLink>();
    vehicle.Hull->GameObject->AddComponent<EntityLink>();
  }
  void Link(PartsCombinedEvent&, HiddenNode& vehicle) {
    vehicle.Bounds->GameObject->GetComponent<EntityLink>()->Bind(*vehicle.Entity, vehicle.Entity);
    vehicle.Hull->GameObject->GetComponent<EntityLink>()->Bind(*vehicle.Entity, vehicle.Entity);
  }
  void Show(PartsCombinedEvent&, HiddenNode& vehicle, Joined<VehicleGroupComponent, NodeList<TurretNode>> guns) {
    vehicle.Parts->Root->SetActive(true);
    // The hull has been inactive since it was created, apart from the root. An object appears only
    // if it and all its parents are active, so each one is switched on.
    vehicle.Hull->GameObject->SetActive(true);
    for (TurretNode& gun : guns) gun.Turret->GameObject->SetActive(true);
    vehicle.Entity->RemoveComponentIfPresent<PartsHiddenMarker>();
    // Comes last, because the collider layers, the trigger proxy and the extra parts wait for this
    // marker and should find active objects.
    vehicle.Entity->AddComponentOf<PartsShownMarker>();
  }

  /// Detaches the guns, because each gun is destroyed with its own entity. The vehicle can be combined again before
  /// that.
  void ReleaseGuns(ComponentRemovedEvent&, RootNode& vehicle, Joined<VehicleGroupComponent, NodeList<TurretNode>> guns,
                   Maps maps) {
    // The guns of a kept vehicle stay in its tree and move to the map with it.
    if (IsKept(vehicle, maps)) return;
    for (TurretNode& gun : guns) Release(gun);
  }
  void ReleaseGun(ComponentRemovedEvent&, TurretNode& gun, Joined<VehicleGroupComponent, RootNode> vehicle, Maps maps) {
    if (!IsKept(*vehicle, maps)) Release(gun);
  }
  void DestroyParts(ComponentRemovedEvent&, RootNode& vehicle, Maps maps) {
    const Ref<GameObject>& root = vehicle.Parts->Root;
    // Destroying the root takes everything still below it along, which is why the guns are
    // detached when the vehicle is not kept.
    if (!IsKept(vehicle, maps)) return SceneObjectUtil::Destroy(root);
    if (!root) return;
    // IsKept has made sure that maps[0] exists and has a root.
    root->GetTransform()->SetParent(maps[0].Its->Root->GetTransform());
    // Without its suspension, the hull would slide and sink into the ground.
    if (auto* body = vehicle.Entity->TryGetComponentOf<RigidbodyComponent>()) body->Rigidbody->IsKinematic = true;
  }

 private:
  /// Kept objects are destroyed with the map. Without a map, they cannot be kept.
  static bool IsKept(const RootNode& vehicle, const NodeList<NodeWith<MapRootComponent>>& maps) {
    return vehicle.Entity->HasComponentOf<KeepPartsMarker>() && !maps.empty() && maps[0].Its->Root;
  }
  // Without a parent the gun no longer depends on the vehicle's root. It is hidden first, so that
  // it does not remain visible on its own until its entity goes.
  static void Release(TurretNode& gun) {
    if (!gun.Turret->GameObject) return;
    gun.Turret->GameObject->SetActive(false);
    gun.Turret->GameObject->GetTransform()->SetParent({});
  }
  static void Combine(HullNode& hull, const NodeList<TurretNode>& guns) {
    const Ref<GameObject>& body = hull.Hull->GameObject;
    Ref<GameObject> root =
        GameObject::Create("Vehicle " + body->Name() + " with " + guns[0].Turret->GameObject->Name());
    Ref<Transform> place = body->GetTransform();
    for (TurretNode& gun : guns) gun.Turret->GameObject->GetTransform()->SetParent(place);
    // The model has to be below the body before Mount runs, because Mount searches the body's
    // children for the mount point, which may be part of the model.
    SceneObjectUtil::AttachAndReset(hull.Model->GameObject->GetTransform(), place);
    hull.Bounds->GameObject->GetTransform()->SetParent(place);
    place->SetParent(root->GetTransform());
    for (TurretNode& gun : guns) Mount(*gun.Turret->GameObject, body);
    // Hides the whole tree before the component announces it. Show reverses this.
    root->SetActive(false);
    hull.Entity->AddComponentIfAbsent<PartsHiddenMarker>();
    // Added last: it ends HullNode, and it leads to PartsCombinedEvent, whose handlers need the
    // finished tree.
    hull.Entity->AddComponentOf<CombinedPartsComponent>([&](auto& parts) { parts.Root = root; });
  }
  // Puts the gun's origin exactly on the mount point, with the same rotation. The body must
  // contain a MountPointMarker, as the result of the search is used unchecked. Inactive objects
  // are searched too, because the hull may still be hidden.
  static void Mount(GameObject& gun, const Ref<GameObject>& body) {
    Ref<Transform> place = gun.GetTransform();
    place->SetParent(body->GetComponentInChildren<MountPointMarker>(true)->GetTransform(), false);
    place->SetLocalPosition(Vector3::Zero);
    place->SetLocalRotation(Quaternion::Identity);
  }
};

/// Adds extra prefabs to vehicles.
class ExtraPartSystem : public EntityLookup {
 public:
  struct PartNode : Node {
    Has<ExtraPartAsset> Prefab;
    Lacks<PartInstanceComponent> IsMissing;
  };
  struct VehicleNode : Node {
    Has<BodyObjectComponent> Body;
    Has<PartsShownMarker> IsThere;
  };

  // The prefab and the visible vehicle can come in either order: AddPart handles a prefab that
  // comes second, AddPartsOfNew a vehicle that does.
  ExtraPartSystem() {
    On<&ExtraPartSystem::RequestPart>();
    On<&ExtraPartSystem::AddPart>();
    On<&ExtraPartSystem::AddPartsOfNew>();
    On<&ExtraPartSystem::ForgetPart>();
    On<&ExtraPartSystem::ForgetLeavingPart>();
    On<&ExtraPartSystem::DestroyPart>();
  }
  void RequestPart(ComponentAddedEvent&, NodeWith<ExtraPartComponent>& part) {
    OptionalAsset::Request(*part.Entity, part.Its->Name, ClassOf<ExtraPartAsset>());
  }
  void AddPart(ComponentAddedEvent&, PartNode& part, Joined<VehicleGroupComponent, VehicleNode> vehicle) {
    Clone(part, *vehicle);
  }
  void AddPartsOfNew(ComponentAddedEvent&, VehicleNode& vehicle, Each<Joined<VehicleGroupComponent, PartNode>> part) {
    Clone(*part, vehicle);
  }
  /// Destroys the extra part with the vehicle's objects. The vehicle gets a new one when it is shown again.
  void ForgetPart(ComponentRemovedEvent&, VehicleNode&,
                  Each<Joined<VehicleGroupComponent, NodeWith<PartInstanceComponent>>> part) {
    part->Entity->RemoveComponentOf<PartInstanceComponent>();
  }
  // Covers the opposite case to ForgetPart: the vehicle stays, but the part loses its prefab.
  void ForgetLeavingPart(ComponentRemovedEvent&, NodeWith<ExtraPartAsset>& part,
                         Joined<VehicleGroupComponent, VehicleNode>) {
    part.Entity->RemoveComponentIfPresent<PartInstanceComponent>();
  }
  // The two Forget handlers only remove the component. The object itself is destroyed here, so
  // this happens however the component is lost.
  void DestroyPart(ComponentRemovedEvent&, NodeWith<PartInstanceComponent>& part) {
    Object::Destroy(part.Its->Instance);
  }

 private:
  // The instance hangs below the body and so moves with the vehicle. Adding PartInstanceComponent
  // ends PartNode, which prevents a second copy.
  static void Clone(PartNode& part, VehicleNode& vehicle) {
    Ref<Object> clone = Object::Instantiate(part.Prefab->Asset, vehicle.Body->GameObject->GetTransform());
    part.Entity->AddComponentOf<PartInstanceComponent>(
        [&](auto& own) { own.Instance = dynamic_cast<GameObject*>(clone.Pointer()); });
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, PartCombineSystem);
INSTALL("BattleInstaller.RegisterWorldSystems", 500, ExtraPartSystem);

REGISTER(KeepPartsMarker);
REGISTER(ExtraPartComponent);
REGISTER(ExtraPartAsset);

}  // namespace game
