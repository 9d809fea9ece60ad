#pragma once

#include "content/assets/optional_asset.h"

namespace game {

/// All objects of a vehicle stand below one root.
struct CombinedPartsComponent : PlainComponent {
  Ref<GameObject> Root;
  FIELDS(PlainComponent, Root)
};
/// The vehicle is there: visible, linked to its entities, on its place.
struct PartsShownMarker : PlainComponent {};
struct PartsHiddenMarker : PlainComponent {};
struct KeepPartsMarker : PlainComponent, SharedMarker {};  // its objects outlive it

/// An entity of a vehicle's group that puts one more prefab on its body: the name of the asset.
struct ExtraPartComponent : PlainComponent, SharedMarker {
  std::string Name;
  FIELDS(PlainComponent, Name)
};
struct ExtraPartAsset : LoadedPrefabComponent {};
/// The copy; none when the asset is no game object.
struct PartInstanceComponent : PlainComponent {
  Ref<GameObject> Instance;
  FIELDS(PlainComponent, Instance)
};

}  // namespace game
