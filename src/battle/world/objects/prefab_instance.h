#pragma once

#include "content/assets/optional_asset.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Names the asset that a battle object looks like.
struct ModelKeyComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
/// That asset: the prefab is cloned as soon as this arrives.
struct PrefabAssetComponent : LoadedPrefabComponent {};
/// Beside it: the clone waits a moment, then carries the object of another entity of its vehicle group.
struct AttachedPrefabComponent : PlainComponent, SharedMarker {
  Ref<GameObject> Clone;
};

/// The object of an entity.
struct PrefabInstanceComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};

/// A clone that waits, still inactive, for its entity.
struct InstanceReadyEvent : EcsEvent {
  Ref<GameObject> Instance;
  FIELDS(EcsEvent, Instance)
};
/// That clone, once the entity has it.
struct InstanceHolderComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};
struct InstanceAttachedMarker : PlainComponent {};

/// The root of what was made for an entity. It survives scene loads until somebody destroys it.
struct SpawnedRootComponent : PlainComponent {
  Ref<GameObject> Root;
  FIELDS(PlainComponent, Root)

  SpawnedRootComponent() = default;
  explicit SpawnedRootComponent(Ref<GameObject> root);
};

/// On a child of a prefab: other objects are attached here.
struct AttachPoint : Behaviour {};

/// InvalidCastError for another kind of asset.
Ref<GameObject> AsGameObject(const Ref<Object>& asset);

/// The first one at or below the object, an active one where there is any.
template <class T>
Ref<T> FindInObject(const Ref<GameObject>& object) {
  Ref<T> active = object->GetComponentInChildren<T>();
  return active ? active : object->template GetComponentInChildren<T>(true);
}

}  // namespace game
