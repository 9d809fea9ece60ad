/*
 * Answers requests for effect objects, from a pool while a map has a registry and by plain copying
 * otherwise. The registry is added when a map appears, and its pools are made on the first request
 * for each prefab. The result goes back to the sender in the request itself, and Release later
 * undoes either kind of creation.
 */
#include "battle/world/effects/effect_instance.h"

#include "battle/world/effects/object_pool.h"
#include "battle/world/effects/timed_deactivation.h"
#include "framework/system.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"

namespace game {

namespace {

/// On the map: one pool for each effect prefab.
struct EffectPoolRegistry : PlainComponent {
  Ref<Transform> Root;
  std::unordered_map<Ref<GameObject>, Ref<ObjectPool>> Pools;  // by their prefabs
};

/// Creates the requested effect objects. Uses pools while a map exists.
class EffectSpawnSystem : public EntityLookup {
 public:
  struct MapNode : Node {
    Has<MapRootComponent> Map;
    Has<SceneObjectComponent> Scene;
  };
  struct RegistryNode : Node {
    Has<EffectPoolRegistry> Registry;
  };

  EffectSpawnSystem() {
    On<&EffectSpawnSystem::SpawnEffect>();
    On<&EffectSpawnSystem::CreatePoolRegistry>();
  }

  void SpawnEffect(EffectInstanceRequest& request, All<Optional<RegistryNode>> owner) {
    if (!request.Prefab) throw ArgumentNullError("the request for an effect has no prefab");
    // Root is tested as well as the registry, because the scene object above it may be gone while
    // the entity still has the component.
    if (owner && owner->Registry->Root) {
      SpawnPooled(request, *owner->Registry);
    } else {
      Ref<GameObject> clone = Object::Instantiate(request.Prefab);
      request.Instance = clone->GetTransform();
      // Without a pool the time runs from the creation, and the copy is destroyed instead of being
      // kept for reuse.
      if (request.Lifetime > 0) Object::Destroy(clone, request.Lifetime);
    }
  }

  void CreatePoolRegistry(ComponentAddedEvent&, MapNode& map) {
    Ref<GameObject> root = GameObject::Create("Effect pools");
    root->GetTransform()->SetParent(map.Scene->GameObject->GetTransform());
    map.Entity->AddComponentOf<EffectPoolRegistry>(
        [&](EffectPoolRegistry& registry) { registry.Root = root->GetTransform(); });
  }

 private:
  static void SpawnPooled(EffectInstanceRequest& request, EffectPoolRegistry& registry) {
    // The lookup inserts a null entry for a new prefab; as a reference, it lets the next line
    // store the pool in the map.
    Ref<ObjectPool>& pool = registry.Pools[request.Prefab];
    if (!pool) pool = CreatePool(request.Prefab, registry.Root);
    Ref<IPooledObject> item = pool->Take();
    if (!item) return;
    request.Instance = item->Place();
    if (request.Lifetime <= 0) return;
    const Ref<GameObject> object = request.Instance->GetGameObject();
    Ref<TimedDeactivation> timer = object->GetComponent<TimedDeactivation>();
    // A reused copy still has the timer of an earlier use, so one is added only the first time.
    if (!timer) timer = object->AddComponent<TimedDeactivation>();
    timer->Delay = request.Lifetime;
  }
  static Ref<ObjectPool> CreatePool(const Ref<GameObject>& prefab, const Ref<Transform>& root) {
    Ref<GameObject> object = GameObject::Create(prefab->Name() + " (pool)");
    object->GetTransform()->SetParent(root);
    Ref<ObjectPool> pool = object->AddComponent<ObjectPool>();
    pool->Root = object->GetTransform();
    // With Prefab set, the pool ignores its PrefabPath.
    pool->Prefab = prefab;
    return pool;
  }
};

}  // namespace

INSTALL("EffectsInstaller.Install", 500, EffectSpawnSystem);

void EffectInstances::Release(const Ref<GameObject>& effect) {
  if (!effect) return;
  effect->GetTransform()->SetRotation(Quaternion::Identity);
  if (Ref<IPooledObject> item = effect->GetComponent<IPooledObject>()) {
    // The check for duplicates makes a second release of the same free copy harmless.
    item->Release(true);
  } else {
    Object::Destroy(effect);
  }
}

}  // namespace game
