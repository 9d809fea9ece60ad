#include "battle/world/objects/ready_light.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/world/objects/keyed_spawning.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"

namespace game {

namespace {

/// Shows the object while there is enough for a use.
class MountedObjectSystem : public EntityLookup {
 public:
  struct LibraryNode : Node {
    Has<PrefabLibraryComponent> Library;
  };
  struct MountNode : Node {
    Has<SceneObjectComponent> Model;
    Has<ChargePool> Store;
    Has<AbilityChargeCost> Cost;
  };
  struct MountedNode : Node {
    Has<MountedObjectComponent> Mounted;
    Has<ChargePool> Store;
    Has<AbilityChargeCost> Cost;
  };
  struct DeadNode : Node {
    Has<DestroyedComponent> IsDead;
  };
  struct DrivingNode : Node {
    Has<ControlEnabledComponent> Control;
  };
  MountedObjectSystem() {
    On<&MountedObjectSystem::Spawn>();
    On<&MountedObjectSystem::HideWithVehicle>();
    On<&MountedObjectSystem::HideWithControl>();
    On<&MountedObjectSystem::UpdateVisibility>();
  }

  void Spawn(ComponentAddedEvent&, MountNode& node, All<LibraryNode> map) {
    if (node.Entity->HasComponentOf<MountedObjectComponent>()) return;
    Ref<GameObject> instance = PrefabKeys::Copy(*map->Library, PrefabKeys::ReadyLight, *node.Entity);
    if (!instance) return;
    instance->SetActive(false);
    instance->GetTransform()->SetParent(node.Model->GameObject->GetTransform(), false);
    instance->GetTransform()->SetLocalPosition(Vector3::Zero);
    node.Entity->AddComponentOf<MountedObjectComponent>([&](auto& mounted) { mounted.Instance = instance; });
  }

  void HideWithVehicle(ComponentAddedEvent&, DeadNode&, Each<Joined<VehicleGroupComponent, MountedNode>> node) {
    Hide(*node);
  }
  void HideWithControl(ComponentRemovedEvent&, DrivingNode&, Each<Joined<VehicleGroupComponent, MountedNode>> node) {
    Hide(*node);
  }
  void UpdateVisibility(FrameEvent&, MountedNode& node, Joined<VehicleGroupComponent, DrivingNode>) {
    const ChargePool& store = *node.Store;
    if (node.Mounted->Instance) {
      node.Mounted->Instance->SetActive(store.Current > node.Cost->Cost && store.Max != 0);
    }
  }

 private:
  static void Hide(MountedNode& node) {
    if (node.Mounted->Instance) node.Mounted->Instance->SetActive(false);
  }
};

}  // namespace

INSTALL("GameSceneSetup.RegisterSystems", 500, MountedObjectSystem);

}  // namespace game
