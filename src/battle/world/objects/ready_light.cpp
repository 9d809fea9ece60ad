/*
 * Mounts a copy of the ready light on a weapon's own model, or above the vehicle for a module, and
 * switches it by the charge. The spawn handlers lead to Mount, which records the light in a
 * MountedObjectComponent; the handlers that hide or update it find it through that component.
 * UpdateVisibility works in each frame, but only while the vehicle's group has an entity with
 * ControlEnabledComponent.
 */
#include "battle/world/objects/ready_light.h"

#include "battle/teams/hostility.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/world/objects/keyed_spawning.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/slot_state.h"

namespace game {

namespace {

/// Shows a light while a module or weapon has enough charge for a use.
class MountedObjectSystem : public EntityLookup {
 public:
  struct LibraryNode : Node {
    Has<PrefabLibraryComponent> Library;
  };
  struct ChargedNode : Node {
    Has<ChargePool> Store;
    Has<ModuleChargeCost> Cost;
  };
  struct MountNode : ChargedNode {
    Has<SceneObjectComponent> Model;
  };
  struct ModuleNode : ChargedNode {  // a module has no object of its own
    Has<SlotIndexComponent> IsModule;
  };
  struct VehicleNode : Node {
    Has<TargetMarkerComponent> IsVehicle;
    Has<SceneObjectComponent> Model;
  };
  struct MountedNode : ChargedNode {
    Has<MountedObjectComponent> Mounted;
  };
  struct DeadNode : Node {
    Has<DestroyedComponent> IsDead;
  };
  struct DrivingNode : Node {
    Has<ControlEnabledComponent> Control;
  };
  MountedObjectSystem() {
    On<&MountedObjectSystem::Spawn>();
    On<&MountedObjectSystem::SpawnForModule>();
    On<&MountedObjectSystem::SpawnForVehicle>();
    On<&MountedObjectSystem::Remove>();
    On<&MountedObjectSystem::HideWithVehicle>();
    On<&MountedObjectSystem::HideWithControl>();
    On<&MountedObjectSystem::UpdateVisibility>();
  }

  void Spawn(ComponentAddedEvent&, MountNode& node, All<LibraryNode> map) {
    // Keeps an entity from getting a second light on top of the first.
    if (node.Entity->HasComponentOf<MountedObjectComponent>()) return;
    Mount(*node.Entity, *node.Model, Vector3::Zero, *map->Library);
  }
  // Serves a module that arrives when the vehicle is already there; SpawnForVehicle serves the
  // opposite order. If both run, one light remains, because MountOnRoof removes the old one first.
  void SpawnForModule(ComponentAddedEvent&, ModuleNode& module, Joined<VehicleGroupComponent, VehicleNode> vehicle,
                      All<LibraryNode> map) {
    MountOnRoof(module, *vehicle, *map->Library);
  }
  /// Creates the light again when the vehicle's model was replaced, because the old light was destroyed with the old
  /// model.
  void SpawnForVehicle(ComponentAddedEvent&, VehicleNode& vehicle,
                       Each<Joined<VehicleGroupComponent, ModuleNode>> module, All<LibraryNode> map) {
    MountOnRoof(*module, vehicle, *map->Library);
  }
  void Remove(ComponentRemovedEvent&, ChargedNode& node) { RemoveLight(*node.Entity); }

  void HideWithVehicle(ComponentAddedEvent&, DeadNode&, Each<Joined<VehicleGroupComponent, MountedNode>> node) {
    Hide(*node);
  }
  // Without control UpdateVisibility no longer matches, so the light would otherwise stay as the
  // last frame left it.
  void HideWithControl(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, MountedNode>> node) {
    Hide(*node);
  }
  void UpdateVisibility(FrameEvent&, MountedNode& node, Joined<VehicleGroupComponent, DrivingNode>) {
    const ChargePool& store = *node.Store;
    // The light is a child of the model and is destroyed with it, so the component can outlast its
    // object.
    if (node.Mounted->Instance) {
      // The charge must exceed the cost: with a cost of 100, a charge of 100 leaves the light off
      // and 101 turns it on. A store with a maximum of 0 keeps it off.
      node.Mounted->Instance->SetActive(store.Current > node.Cost->Cost && store.Max != 0);
    }
  }

 private:
  static void MountOnRoof(const ModuleNode& module, const VehicleNode& vehicle, const PrefabLibraryComponent& library) {
    // Measured in the local space of the vehicle's model, so the light follows the vehicle when it
    // moves or tilts.
    constexpr Vector3 roof{0, 2.5f, 0};
    // The component of a light that went with an old model can still be there. It has to go before
    // Mount adds a new one.
    RemoveLight(*module.Entity);
    Mount(*module.Entity, *vehicle.Model, roof, library);
  }
  static void Mount(IEntity& entity, const SceneObjectComponent& model, const Vector3& place,
                    const PrefabLibraryComponent& library) {
    Ref<GameObject> instance = PrefabKeys::Copy(library, PrefabKeys::ReadyLight, entity);
    // Without a light prefab the entity gets no MountedObjectComponent, so the handlers that hide
    // and update skip it.
    if (!instance) return;
    // Copy returns an active object. It stays dark until UpdateVisibility has checked the charge.
    instance->SetActive(false);
    instance->GetTransform()->SetParent(model.GameObject->GetTransform(), false);
    // Comes after SetParent, because the place is relative to the model.
    instance->GetTransform()->SetLocalPosition(place);
    entity.AddComponentOf<MountedObjectComponent>([&](auto& mounted) { mounted.Instance = instance; });
  }
  static void RemoveLight(IEntity& entity) {
    auto* mounted = entity.TryGetComponentOf<MountedObjectComponent>();
    if (!mounted) return;
    Object::Destroy(mounted->Instance);
    // Object and component go together, so that Spawn does not take a removed light for a present
    // one.
    entity.RemoveComponentOf<MountedObjectComponent>();
  }
  static void Hide(MountedNode& node) {
    if (node.Mounted->Instance) node.Mounted->Instance->SetActive(false);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, MountedObjectSystem);

}  // namespace game
