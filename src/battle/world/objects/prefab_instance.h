#pragma once

#include "content/assets/optional_asset.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The name of a battle object's prefab.
struct ModelKeyComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
/// The loaded prefab of a battle object. It is cloned as soon as this component is added.
struct PrefabAssetComponent : LoadedPrefabComponent {};
/// On the same entity as PrefabAssetComponent: the clone is not created at once, but by AttachedPrefabSystem.
struct AttachedPrefabComponent : PlainComponent, SharedMarker {
  Ref<GameObject> Clone;
};

/// The object that was created for an entity.
struct PrefabInstanceComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};

/// Returns the asset as a game object. Throws InvalidCastError for other assets.
Ref<GameObject> AsGameObject(const Ref<Object>& asset);

/// Returns the first T on the object or its children. Prefers active objects.
template <class T>
Ref<T> FindInObject(const Ref<GameObject>& object) {
  Ref<T> active = object->GetComponentInChildren<T>();
  return active ? active : object->template GetComponentInChildren<T>(true);
}

}  // namespace game
