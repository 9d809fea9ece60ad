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
/// On the same entity as PrefabAssetComponent: the clone waits a moment, then the objects of other entities in the
/// vehicle's group are attached to it.
struct AttachedPrefabComponent : PlainComponent, SharedMarker {
  Ref<GameObject> Clone;
};

/// The object that was created for an entity.
struct PrefabInstanceComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};

/// To the entity: its clone was created a moment ago, and is still inactive.
struct InstanceReadyEvent : EcsEvent {
  Ref<GameObject> Instance;
  FIELDS(EcsEvent, Instance)
};
/// The clone from InstanceReadyEvent.
struct InstanceHolderComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};
struct InstanceAttachedMarker : PlainComponent {};

/// On a child of a prefab: other objects are attached here.
struct AttachPoint : Behaviour {};

/// Returns the asset as a game object. Throws InvalidCastError for other assets.
Ref<GameObject> AsGameObject(const Ref<Object>& asset);

/// Returns the first T on the object or its children. Prefers active objects.
template <class T>
Ref<T> FindInObject(const Ref<GameObject>& object) {
  Ref<T> active = object->GetComponentInChildren<T>();
  return active ? active : object->template GetComponentInChildren<T>(true);
}

}  // namespace game
