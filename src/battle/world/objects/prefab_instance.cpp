#include "battle/world/objects/prefab_instance.h"

#include "battle/vehicle/body/body_state_history.h"
#include "battle/vehicle/safe_physics.h"
#include "battle/world/trigger_contacts.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/shown_vehicle.h"
#include "services/math/game_layers.h"

namespace game {

REGISTER(PrefabAssetComponent);
REGISTER(ModelKeyComponent);
REGISTER(AttachedPrefabComponent);

Ref<GameObject> AsGameObject(const Ref<Object>& asset) {
  auto* object = dynamic_cast<GameObject*>(asset.Pointer());
  if (asset && !object) throw InvalidCastError(asset->ToText() + " is not a game object");
  return object;
}

namespace {

/// Seconds between the creation of a clone and its use.
constexpr float SettleTime = 0.3f;

/// Sent when a new clone is ready for use.
struct DelayedSpawnSignal : EcsEvent {};

/// Creates the objects of entities that have a PrefabAssetComponent.
class PrefabInstanceSystem : public EntityLookup {
 public:
  struct PrefabNode : Node {
    Has<PrefabAssetComponent> Prefab;
    Lacks<AttachedPrefabComponent> ComesAtOnce;
    Lacks<ShownPartComponent> IsNoMountedItem;
    Lacks<PreviewItemComponent> IsNoItem;
  };
  struct DelayedPrefabNode : Node {
    Has<PrefabAssetComponent> Prefab;
    Has<AttachedPrefabComponent> ComesLater;
    Has<VehicleGroupComponent> Group;
  };
  struct HolderNode : Node {
    Has<InstanceHolderComponent> Holder;
    Has<AttachedPrefabComponent> ComesLater;
  };
  struct CarriedNode : Node {
    Has<PrefabInstanceComponent> Holder;
  };
  struct RootNode : Node {
    Has<SpawnedRootComponent> Spawned;
  };

  PrefabInstanceSystem() {
    On<&PrefabInstanceSystem::SpawnInstance>();
    On<&PrefabInstanceSystem::SpawnDelayed>();
    OnLate<&PrefabInstanceSystem::ScheduleSettleSignal>();  // after the clone was created
    On<&PrefabInstanceSystem::OnInstanceReady>();
    On<&PrefabInstanceSystem::AttachToInstance>();
    On<&PrefabInstanceSystem::DropDelayed>();
    On<&PrefabInstanceSystem::BindRelays>();
    On<&PrefabInstanceSystem::BindRelaysOfRoot>();
  }

  void SpawnInstance(ComponentAddedEvent&, PrefabNode& node) {
    Ref<GameObject> clone = Object::Instantiate(AsGameObject(node.Prefab->Asset));
    clone->SetActive(false);
    clone->SetActive(true);
    if (auto* known = node.Entity->TryGetComponentOf<PrefabInstanceComponent>()) {
      known->Instance = clone;
    } else {
      node.Entity->AddComponentOf<PrefabInstanceComponent>([&](auto& instance) { instance.Instance = clone; });
    }
  }

  void SpawnDelayed(ComponentAddedEvent&, DelayedPrefabNode& node) {
    auto ready = std::make_shared<InstanceReadyEvent>();
    ready->Instance = node.ComesLater->Clone = InstantiateInactive(*node.Prefab);
    NewEvent(ready).AttachNode(node).ScheduleDelayed(SettleTime);
  }
  void ScheduleSettleSignal(ComponentAddedEvent&, DelayedPrefabNode& node) {
    NewEventOfType<DelayedSpawnSignal>().AttachNode(node).ScheduleDelayed(SettleTime);
  }
  void OnInstanceReady(InstanceReadyEvent& event, DelayedPrefabNode& node) {
    if (event.Instance != node.ComesLater->Clone) return;  // the clone was replaced in the meantime
    node.Entity->AddComponentOf<InstanceHolderComponent>([&](auto& holder) { holder.Instance = event.Instance; });
    event.Instance->AddComponent<BodyStateHistory>()->Init({}, event.Instance->GetTransform(), node.Group->Key);
  }

  void AttachToInstance(DelayedSpawnSignal&, HolderNode& node,
                        Joined<VehicleGroupComponent, NodeList<CarriedNode>> carried) {
    const Ref<GameObject>& instance = node.Holder->Instance;
    const Ref<AttachPoint> place = FindInObject<AttachPoint>(instance);
    // The server can name any prefab, also one without an AttachPoint or an EntityBehaviour.
    if (carried.empty() || !place || !instance->GetComponent<EntityBehaviour>()) return;
    for (CarriedNode& each : carried) {
      Ref<Transform> part = each.Holder->Instance->GetTransform();
      part->SetParent(place->GetTransform());
      part->SetLocalPosition(Vector3::Zero);
      part->SetLocalRotation(Quaternion::Identity);
    }
    BindInstance(instance, *node.Entity);
    node.Entity->AddComponentIfAbsent<InstanceAttachedMarker>();
  }

  void DropDelayed(ComponentRemovedEvent&, DelayedPrefabNode& node) {
    const Ref<GameObject> clone = std::exchange(node.ComesLater->Clone, nullptr);
    if (clone) ReleaseCarried(*clone);
    Object::Destroy(clone);
    node.Entity->RemoveComponentIfPresent<InstanceHolderComponent>();
    node.Entity->RemoveComponentIfPresent<InstanceAttachedMarker>();
  }

  // The ContactRelays of an object report to its entity.
  void BindRelays(ComponentAddedEvent&, CarriedNode& node) { BindRelaysOf(node.Holder->Instance, *node.Entity); }
  void BindRelaysOfRoot(ComponentAddedEvent&, RootNode& node) { BindRelaysOf(node.Spawned->Root, *node.Entity); }

 private:
  static Ref<GameObject> InstantiateInactive(const PrefabAssetComponent& prefab) {
    Ref<GameObject> clone = Object::Instantiate(AsGameObject(prefab.Asset));
    clone->SetActive(false);
    return clone;
  }
  static void BindInstance(const Ref<GameObject>& instance, IEntity& entity) {
    instance->GetComponent<EntityBehaviour>()->AttachEntity(entity);
    PhysicsUtil::SetLayerRecursively(instance, ObjectLayers::Unseen);
  }
  /// Detaches the objects of other entities, so that they are not destroyed with this one.
  static void ReleaseCarried(GameObject& instance) {
    const Ref<AttachPoint> place = FindInObject<AttachPoint>(&instance);
    if (!place) return;
    for (const Ref<Transform>& part : place->GetTransform()->Children()) part->SetParent({});
  }
  static void BindRelaysOf(const Ref<GameObject>& object, IEntity& entity) {
    for (const Ref<ContactRelay>& relay : object->GetComponentsInChildren<ContactRelay>(true)) {
      relay->Target = entity.Share();
    }
  }
};

/// Destroys the objects that were created for an entity, together with the entity.
class ObjectDestroySystem : public EntityLookup {
 public:
  struct RootNode : Node {
    Has<SpawnedRootComponent> Spawned;
  };
  struct InstanceNode : Node {
    Has<PrefabInstanceComponent> Own;
  };

  ObjectDestroySystem() {
    On<&ObjectDestroySystem::DestroyRoot>();
    On<&ObjectDestroySystem::DestroyInstance>();
  }
  void DestroyRoot(ComponentRemovedEvent&, RootNode& node) { Object::Destroy(node.Spawned->Root); }
  void DestroyInstance(ComponentRemovedEvent&, InstanceNode& node) { Object::Destroy(node.Own->Instance); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, PrefabInstanceSystem);
INSTALL("BattleInstaller.RegisterWorldSystems", 500, ObjectDestroySystem);

}  // namespace game
