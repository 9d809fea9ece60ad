/*
 * Keeps copies of one prefab for reuse. The prefab is resolved on the first take, which also
 * settles how copies get their IPooledObject component; after that, a take pops a free copy or
 * makes a new one. Each new copy is told its pool, which is how PooledObject finds the way back in
 * Release.
 */
#include "battle/world/effects/object_pool.h"

namespace game {

REGISTER(PooledObject);

Ref<ObjectPool> ObjectPool::Create(const std::string& path, const Ref<Transform>& root, const ClassInfo* itemType) {
  if (path.empty()) return {};
  if (itemType && !itemType->Is(ClassOf<IPooledObject>())) {
    Debug::LogWarning(FormatText("{0} is not an IPooledObject: no pool created for {1}", itemType->Name, path));
    return {};
  }
  Ref<ObjectPool> pool = GameObject::Create("")->AddComponent<ObjectPool>();
  pool->PrefabPath = path;
  pool->Root = root;
  pool->ItemType = itemType;
  return pool;
}

bool ObjectPool::LoadPrefab() {
  Ref<GameObject> source = Prefab ? Prefab : Resources::Load<GameObject>(PrefabPath);
  if (!source) {
    Debug::LogWarning("The pool cannot create copies, its prefab is missing: " + PrefabPath, GetGameObject());
    return false;
  }
  Ref<Component> item = source->GetComponent(ClassOf<IPooledObject>());
  // The classes must be identical; a class derived from ItemType is refused too.
  if (item && &item->Class() != ItemType) {
    Debug::LogWarning("The pool cannot create copies: its ItemType is not the class of the prefab's IPooledObject",
                      GetGameObject());
    return false;
  }
  AddItemComponent = !item;
  if (item) {
    PrefabItem = item;
  } else {
    PrefabItem = source;
    ItemType = &ClassOf<PooledObject>();
  }
  PrefabScale = source->GetTransform()->LocalScale();
  if (!Root) Root = GetTransform();
  return true;
}

Ref<IPooledObject> ObjectPool::TakeOrCreate(bool& created) {
  // Stays true when null is returned, so callers must check the result before they rely on this
  // flag.
  created = true;
  if (!PrefabItem && !LoadPrefab()) return {};
  while (!Free.empty()) {
    Ref<IPooledObject> item = std::move(Free.back());
    Free.pop_back();
    if (!item) continue;  // was destroyed while it was free
    created = false;
    return item;
  }
  Ref<Object> copy = Object::Instantiate(PrefabItem);
  // Here PrefabItem is the prefab's GameObject, which makes the cast valid; otherwise it is the
  // component, and the copy is already the item.
  if (AddItemComponent) copy = static_cast<GameObject&>(*copy).AddComponent(*ItemType);
  Ref<IPooledObject> item(dynamic_cast<IPooledObject*>(copy.Pointer()));
  item->SetPool(this);
  if (Ref<Transform> place = item->Place()) {
    place->GetGameObject()->SetActive(false);
    place->SetParent(Root, false);
    place->SetLocalScale(PrefabScale);
  }
  return item;
}

void ObjectPool::Release(const Ref<IPooledObject>& item, bool checkDuplicate) {
  if (Ref<Transform> place = item->Place()) {
    place->GetGameObject()->SetActive(false);
    if (place->Parent() != Root) place->SetParent(Root);
  }
  // A copy listed twice would be handed to two users at once. The search is linear in the number
  // of free copies, and callers that skip it must release each copy only once.
  if (checkDuplicate && std::find(Free.begin(), Free.end(), item) != Free.end()) return;
  Free.push_back(item);
}

void PooledObject::Release(bool checkDuplicate) {
  if (Pool) {
    // An object that never had a pool passes both tests and is left as it is.
    Pool->Release(Ref<IPooledObject>(Ref<PooledObject>(this)), checkDuplicate);
  } else if (Pool.IsSet()) {  // the pool was destroyed, so nothing else would remove this object
    Destroy(GetGameObject());
  }
}

}  // namespace game
