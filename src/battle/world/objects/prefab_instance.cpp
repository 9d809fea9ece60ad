/*
 * Clones the loaded prefab of an entity, connects the contact relays of its objects to it, and
 * destroys those objects when their component goes. SpawnInstance stores the clone in a
 * PrefabInstanceComponent, which in turn brings the entity to BindRelays. Objects held by a
 * SpawnedRootComponent take the same path through BindRelaysOfRoot and DestroyRoot.
 */
#include "battle/world/objects/prefab_instance.h"

#include "battle/world/trigger_contacts.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "model/vehicle/shown_vehicle.h"

namespace game {

REGISTER(PrefabAssetComponent);
REGISTER(ModelKeyComponent);
REGISTER(AttachedPrefabComponent);

Ref<GameObject> AsGameObject(const Ref<Object>& asset) {
  auto* object = dynamic_cast<GameObject*>(asset.Pointer());
  // The cast gives null both for an empty asset and for one of another type. Only the second is an
  // error; an empty asset returns null.
  if (asset && !object) throw InvalidCastError(asset->ToText() + " is not a game object");
  return object;
}

namespace {

/// Creates the objects of entities that have a PrefabAssetComponent.
class PrefabInstanceSystem : public EntityLookup {
 public:
  struct PrefabNode : Node {
    Has<PrefabAssetComponent> Prefab;
    Lacks<AttachedPrefabComponent> ComesAtOnce;
    Lacks<ShownPartComponent> IsNoMountedItem;
    Lacks<PreviewItemComponent> IsNoItem;
  };
  struct CarriedNode : Node {
    Has<PrefabInstanceComponent> Holder;
  };
  struct RootNode : Node {
    Has<SpawnedRootComponent> Spawned;
  };

  PrefabInstanceSystem() {
    On<&PrefabInstanceSystem::SpawnInstance>();
    On<&PrefabInstanceSystem::BindRelays>();
    On<&PrefabInstanceSystem::BindRelaysOfRoot>();
  }

  void SpawnInstance(ComponentAddedEvent&, PrefabNode& node) {
    Ref<GameObject> clone = Object::Instantiate(AsGameObject(node.Prefab->Asset));
    // Switching off and on makes the clone go through a fresh activation, even if it was already
    // active, and leaves it active in either case.
    clone->SetActive(false);
    clone->SetActive(true);
    if (auto* known = node.Entity->TryGetComponentOf<PrefabInstanceComponent>()) {
      known->Instance = clone;
    } else {
      node.Entity->AddComponentOf<PrefabInstanceComponent>([&](auto& instance) { instance.Instance = clone; });
    }
  }

  // The ContactRelays of an object report to its entity.
  void BindRelays(ComponentAddedEvent&, CarriedNode& node) { BindRelaysOf(node.Holder->Instance, *node.Entity); }
  void BindRelaysOfRoot(ComponentAddedEvent&, RootNode& node) { BindRelaysOf(node.Spawned->Root, *node.Entity); }

 private:
  static void BindRelaysOf(const Ref<GameObject>& object, IEntity& entity) {
    // The argument true includes inactive children, so a part that is switched on later already
    // reports to the entity.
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
  // Reads the root while the component is being removed, so it depends on the node still being
  // readable during this event. Removing only the component from a living entity destroys the
  // object as well.
  void DestroyRoot(ComponentRemovedEvent&, RootNode& node) { Object::Destroy(node.Spawned->Root); }
  // Only the clone stored in Instance at this moment is destroyed.
  void DestroyInstance(ComponentRemovedEvent&, InstanceNode& node) { Object::Destroy(node.Own->Instance); }
};

}  // namespace

INSTALL("BattleInstaller.RegisterWorldSystems", 500, PrefabInstanceSystem);
INSTALL("BattleInstaller.RegisterWorldSystems", 500, ObjectDestroySystem);

}  // namespace game
