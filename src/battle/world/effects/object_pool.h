#pragma once

#include "battle/world/effects/pooled_object.h"

namespace game {

/// The copies of a prefab. Free copies are inactive, below the pool. The copy that was returned last is used first.
class ObjectPool : public Behaviour {
 public:
  std::string PrefabPath = "Effects/Default";  // resource that is copied if Prefab is null
  Ref<GameObject> Prefab;
  Ref<Transform> Root;                  // parent of free copies; default: the pool's own object
  const ClassInfo* ItemType = nullptr;  // class of the IPooledObject component of the copies
  FIELDS(Behaviour, PrefabPath, Prefab, Root, ItemType)

  std::vector<Ref<IPooledObject>> Free;
  Ref<Object> PrefabItem;  // the prefab, or its IPooledObject component; null until it was loaded
  Vector3 PrefabScale;
  bool AddItemComponent = false;  // the prefab has no IPooledObject component

  ObjectPool() { Free.reserve(32); }

  /// Returns null if the path is empty or the class is not an IPooledObject.
  static Ref<ObjectPool> Create(const std::string& path, const Ref<Transform>& root, const ClassInfo* itemType);
  template <class Item>
  static Ref<ObjectPool> Create(const std::string& path, const Ref<Transform>& root) {
    return Create(path, root, &ClassOf<Item>());
  }

  Ref<IPooledObject> Take() {
    bool created;
    return TakeOrCreate(created);
  }
  Ref<IPooledObject> TakeOrCreate(bool& created);  // inactive; null if the prefab cannot be loaded
  void Release(const Ref<IPooledObject>& item, bool checkDuplicate);
  bool LoadPrefab();
};

/// Added by the pool to copies of prefabs without an IPooledObject component.
class PooledObject : public Behaviour, public IPooledObject {
 public:
  FIELDS(Behaviour)
  Ref<ObjectPool> Pool;

  Ref<ObjectPool> GetPool() const override { return Pool; }
  void SetPool(const Ref<ObjectPool>& pool) override { Pool = pool; }
  Ref<Transform> Place() const override { return GetTransform(); }
  void Release(bool checkDuplicate) override;
};

}  // namespace game
