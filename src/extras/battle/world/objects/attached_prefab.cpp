#include "extras/battle/world/objects/attached_prefab.h"

#include "battle/vehicle/body/body_state_history.h"
#include "battle/vehicle/safe_physics.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/groups.h"
#include "services/math/game_layers.h"

namespace game {
namespace {

/// Seconds between the creation of a clone and its use.
constexpr float SettleTime = 0.3f;

/// Sent when a new clone is ready for use.
struct DelayedSpawnSignal : EcsEvent {};

/// Creates the objects of entities that have an AttachedPrefabComponent. Each clone waits a moment, then the objects of
/// other entities in the vehicle's group are attached to it.
class AttachedPrefabSystem : public EntityLookup {
 public:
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

  AttachedPrefabSystem() {
    On<&AttachedPrefabSystem::SpawnDelayed>();
    OnLate<&AttachedPrefabSystem::ScheduleSettleSignal>();  // after the clone was created
    On<&AttachedPrefabSystem::OnInstanceReady>();
    On<&AttachedPrefabSystem::AttachToInstance>();
    On<&AttachedPrefabSystem::DropDelayed>();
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
  /// Detaches the objects of other entities, so that they are not destroyed with `instance`.
  static void ReleaseCarried(GameObject& instance) {
    const Ref<AttachPoint> place = FindInObject<AttachPoint>(&instance);
    if (!place) return;
    for (const Ref<Transform>& part : place->GetTransform()->Children()) part->SetParent({});
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, AttachedPrefabSystem);

}  // namespace game
