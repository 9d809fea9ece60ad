#pragma once

#include "content/assets/optional_asset.h"

namespace game {

/// The root object of a vehicle: all its other objects are below this one.
struct CombinedPartsComponent : PlainComponent {
  Ref<GameObject> Root;
  FIELDS(PlainComponent, Root)
};
/// On a visible vehicle: its objects are combined and linked to its entity.
struct PartsShownMarker : PlainComponent {};
struct PartsHiddenMarker : PlainComponent {};
struct KeepPartsMarker : PlainComponent, SharedMarker {};  // the objects stay on the map without the vehicle

/// On an entity of the vehicle's group: the name of a prefab that is added to the vehicle's body.
struct ExtraPartComponent : PlainComponent, SharedMarker {
  std::string Name;
  FIELDS(PlainComponent, Name)
};
struct ExtraPartAsset : LoadedPrefabComponent {};
/// The object made from the prefab that ExtraPartComponent names; null if the asset is not a game object.
struct PartInstanceComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};

}  // namespace game
