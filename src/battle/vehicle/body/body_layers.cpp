/*
 * Keeps the colliders of a vehicle on the physics layers that fit its state: solid, ghost or
 * destroyed. BodySetUpEvent comes first; its handler searches the body and stores what it finds in
 * BodyCollidersComponent, which the other vehicle handlers share. These react to components that
 * come and go on the entity, and pass the stored colliders to MakeSolid, MakeGhostly, Ignore or
 * ShowZone. Being destroyed takes precedence over being a ghost, and a repaired vehicle returns to
 * whichever of the other two states applies.
 */
#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/body/trigger_proxy.h"
#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "model/groups.h"
#include "services/math/game_layers.h"

namespace game {

namespace {

template <class Part>
void SetLayer(const Ref<Part>& part, int layer) {
  // The test is made at compile time, so the branch for the other kind is not instantiated, and
  // Part needs just one of the two ways to a layer. A null part is skipped.
  if constexpr (std::is_same_v<Part, GameObject>) {
    if (part) part->Layer = layer;
  } else {
    if (part) part->GetGameObject()->Layer = layer;
  }
}
// The three groups can overlap, and the last write wins. A main part that is a mesh collider is
// also in AllPartObjects, so it ends on the layer passed as all, not on main.
void SetLayers(const BodyCollidersComponent& colliders, int main, int named, int all) {
  SetLayer(colliders.MainPartCollider, main);
  for (const Ref<GameObject>& object : colliders.NamedPartObjects) SetLayer(object, named);
  for (const Ref<GameObject>& object : colliders.AllPartObjects) SetLayer(object, all);
}

/// Returns half the size of a part in world units, along the part's own axes.
Vector3 ExtentsOf(const Collider& part) {
  Ref<Transform> transform = part.GetTransform();
  if (auto* box = dynamic_cast<const BoxCollider*>(&part)) {  // an inactive collider has no bounds yet
    // LossyScale includes the scales of the parents: a box 2 long under a total scale of 1.5 has
    // an extent of 2 * 1.5 * 0.5 = 1.5.
    return Vector3::Scale(box->Size, transform->LossyScale()) * 0.5f;
  }
  return Quaternion::Inverse(transform->Rotation()) * part.Bounds().Extents;
}

/// Finds the collider parts of a vehicle and keeps them on the right layers while its state changes.
class BodyColliderLayerSystem : public EntityLookup {
 public:
  struct BodyNode : Node {
    Has<BodyObjectComponent> Body;
  };
  struct SolidNode : Node {
    Has<BodyCollidersComponent> Colliders;
    Has<PartsShownMarker> IsThere;
    Lacks<GhostComponent> IsSolid;
    Lacks<DestroyedComponent> IsNoWreck;
  };
  struct GhostNode : Node {
    Has<BodyCollidersComponent> Colliders;
    Has<PartsShownMarker> IsThere;
    Has<GhostComponent> Ghost;
  };
  struct GhostEndNode : Node {
    Has<GhostComponent> Ghost;
  };
  struct PartsNode : Node {
    Has<BodyCollidersComponent> Colliders;
    Has<PartsShownMarker> IsThere;
  };
  struct IntactNode : PartsNode {
    Lacks<DestroyedComponent> IsNoWreck;
  };
  struct OthersNode : IntactNode {
    Lacks<DriveInputComponent> IsDrivenByOthers;
  };
  // PartsShownMarker is not asked for, so a vehicle that is destroyed while still hidden moves to
  // the ignored layers too.
  struct DestroyedNode : Node {
    Has<BodyCollidersComponent> Colliders;
    Has<DestroyedComponent> Destroyed;
  };
  struct RepairNode : Node {
    Has<DestroyedComponent> Destroyed;
  };
  struct MemberNode : Node {
    Has<BodyCollidersComponent> Colliders;
    Has<VehicleGroupComponent> Vehicle;
  };
  struct ProxyNode : Node {
    Has<TriggerProxyComponent> Proxy;
  };

  // ApplyIgnoredLayers and DisableMainPartCollider answer the same node without a set order. That
  // works because both disable the main part and use the Unseen layer.
  BodyColliderLayerSystem() {
    On<&BodyColliderLayerSystem::SetUpBodyColliders>();
    On<&BodyColliderLayerSystem::ApplySolidLayers>();
    On<&BodyColliderLayerSystem::ApplySolidLayersAfterGhost>();
    On<&BodyColliderLayerSystem::ApplyNonSolidLayers>();
    On<&BodyColliderLayerSystem::ApplyIgnoredLayers>();
    On<&BodyColliderLayerSystem::ApplyIgnoredLayersIfPresent>();
    On<&BodyColliderLayerSystem::DisableMainPartCollider>();
    On<&BodyColliderLayerSystem::EnableNodeCollider>();
    On<&BodyColliderLayerSystem::MakeSolidOnZoneLayer>();
    On<&BodyColliderLayerSystem::MoveToLayer16>();
    On<&BodyColliderLayerSystem::MoveToLayer26>();
  }

  void SetUpBodyColliders(BodySetUpEvent&, BodyNode& vehicle) {
    const Ref<GameObject>& root = vehicle.Body->GameObject;
    auto colliders = std::make_shared<BodyCollidersComponent>();
    colliders->BoundsCollider = VehicleColliders::BoundsCollider(root);
    colliders->MainPartCollider = VehicleColliders::PartCollider(root, 3);
    // The body is still inactive at this point, so the search has to include inactive objects.
    for (const Ref<MeshCollider>& part : root->GetComponentsInChildren<MeshCollider>(true)) {
      colliders->AllPartObjects.push_back(part->GetGameObject());
    }
    for (const Ref<Collider>& part : root->GetComponentsInChildren<Collider>(true)) {
      if (part->Name() == VehicleColliders::Names[4]) colliders->NamedPartObjects.push_back(part->GetGameObject());
      Ref<Transform> parent = part->GetTransform()->Parent();
      if (parent && parent->Name() == VehicleColliders::Names[1]) colliders->GroupParts.push_back(part);
    }
    // Reads the main part without a check, so the body must have one.
    colliders->LocalExtents = ExtentsOf(*colliders->MainPartCollider);
    colliders->SecondPartCollider = VehicleColliders::PartCollider(root, 2);
    SetLayers(*colliders, ObjectLayers::Unseen, ObjectLayers::Unseen, ObjectLayers::Unseen);
    // Has to follow SetLayers: a group part with a mesh collider is in AllPartObjects as well, and
    // would be put back on Unseen.
    for (const Ref<Collider>& part : colliders->GroupParts) SetLayer(part, ObjectLayers::GroundParts);
    // Added last and complete, because handlers that wait for this component read its colliders
    // and lists.
    vehicle.Entity->AddComponent(colliders);
  }

  void ApplySolidLayers(ComponentAddedEvent&, SolidNode& vehicle) { MakeSolid(*vehicle.Colliders); }
  // The lost ghost state is the trigger, while IntactNode on the same entity limits the change to
  // a visible vehicle that is not destroyed.
  void ApplySolidLayersAfterGhost(ComponentRemovedEvent&, GhostEndNode&, Self<IntactNode> vehicle) {
    if (vehicle->Colliders->MainPartCollider) MakeSolid(*vehicle->Colliders);
  }
  void ApplyNonSolidLayers(ComponentAddedEvent&, GhostNode& vehicle) {
    // Without this test, a wreck that becomes a ghost would leave the ignored layers again.
    if (!vehicle.Entity->HasComponentOf<DestroyedComponent>()) MakeGhostly(*vehicle.Colliders);
  }
  void ApplyIgnoredLayers(ComponentAddedEvent&, DestroyedNode& vehicle) { Ignore(*vehicle.Colliders); }
  void ApplyIgnoredLayersIfPresent(ComponentRemovedEvent&, MemberNode& vehicle) {
    // Ignore writes to the main part directly, so a vehicle whose main part is already gone is
    // skipped.
    if (vehicle.Colliders->MainPartCollider) Ignore(*vehicle.Colliders);
  }

  void DisableMainPartCollider(ComponentAddedEvent&, DestroyedNode& vehicle) {
    vehicle.Colliders->MainPartCollider->Enabled = false;
    SetLayer(vehicle.Colliders->SecondPartCollider, ObjectLayers::Unseen);
  }
  void EnableNodeCollider(ComponentRemovedEvent&, RepairNode&, Self<PartsNode> vehicle) {
    if (!vehicle->Colliders->BoundsCollider) return;
    // MakeGhostly does not touch the bounds collider, so it is enabled here for both outcomes.
    vehicle->Colliders->BoundsCollider->Enabled = true;
    // Brings back the zone that DisableMainPartCollider took away. The player's own vehicle gets
    // none.
    if (!vehicle->Entity->HasComponentOf<DriveInputComponent>()) ShowZone(*vehicle->Colliders);
    (vehicle->Entity->HasComponentOf<GhostComponent>() ? MakeGhostly : MakeSolid)(*vehicle->Colliders);
  }

  /// Enables the zones of other vehicles. The player's ghost has to leave them before it can become solid.
  void MakeSolidOnZoneLayer(ComponentAddedEvent&, OthersNode& vehicle) { ShowZone(*vehicle.Colliders); }

  void MoveToLayer16(ComponentAddedEvent&, GhostNode& vehicle) {
    SetLayer(vehicle.Colliders->BoundsCollider, ObjectLayers::Ghosts);
  }
  void MoveToLayer26(ComponentAddedEvent&, ProxyNode& node) {
    SetLayer(node.Proxy->Proxy, ObjectLayers::TriggerProxies);
  }

 private:
  static void MakeSolid(const BodyCollidersComponent& colliders) {
    SetLayers(colliders, ObjectLayers::Vehicles, ObjectLayers::Targets, ObjectLayers::Shapes);
    colliders.MainPartCollider->Enabled = true;
    colliders.BoundsCollider->Enabled = true;
  }
  // Differs from MakeSolid in that the named parts go to GhostTargets and the main part is
  // switched off. The enabled state of the bounds collider stays as it was.
  static void MakeGhostly(const BodyCollidersComponent& colliders) {
    SetLayers(colliders, ObjectLayers::Vehicles, ObjectLayers::GhostTargets, ObjectLayers::Shapes);
    colliders.MainPartCollider->Enabled = false;
  }
  static void Ignore(const BodyCollidersComponent& colliders) {
    SetLayers(colliders, ObjectLayers::Unseen, ObjectLayers::Unseen, ObjectLayers::Unseen);
    colliders.MainPartCollider->Enabled = false;
  }
  static void ShowZone(const BodyCollidersComponent& colliders) {
    // Bodies pass through a trigger, so the zone has to stop being one before it can block them.
    colliders.SecondPartCollider->IsTrigger = false;
    SetLayer(colliders.SecondPartCollider, ObjectLayers::Zones);
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, BodyColliderLayerSystem);

}  // namespace game
