#pragma once

#include "battle/world/effects/pooled_object.h"

namespace game {

/// The copies of one prefab. Free ones wait inactive below the pool; the last one that came back goes out first.
class ObjectPool : public Behaviour {
 public:
  std::string PrefabPath = "Effects/Default";  // of the resource that is copied while there is no Prefab
  Ref<GameObject> Prefab;
  Ref<Transform> Root;                  // above free ones; the pool's own object unless set
  const ClassInfo* ItemType = nullptr;  // of the component that makes a copy a pooled object
  FIELDS(Behaviour, PrefabPath, Prefab, Root, ItemType)

  std::vector<Ref<IPooledObject>> Free;
  Ref<Object> PrefabItem;  // that component of the prefab, or the prefab; none until it was loaded
  Vector3 PrefabScale;
  bool AddItemComponent = false;  // the prefab has no such component

  ObjectPool() { Free.reserve(32); }

  /// None for no path, and for a class that is no pooled object.
  static Ref<ObjectPool> Create(const std::string& path, const Ref<Transform>& root, const ClassInfo* itemType);
  template <class Item>
  static Ref<ObjectPool> Create(const std::string& path, const Ref<Transform>& root) {
    return Create(path, root, &ClassOf<Item>());
  }

  Ref<IPooledObject> Take() {
    bool created;
    return TakeOrCreate(created);
  }
  Ref<IPooledObject> TakeOrCreate(bool& created);  // inactive; none when the prefab cannot be loaded
  void Release(const Ref<IPooledObject>& item, bool checkDuplicate);
  bool LoadPrefab();
};

/// What a pool adds to copies of a prefab that has no pooled object of its own.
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
