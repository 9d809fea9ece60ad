#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the root of a map: the prefabs of battle objects, by their keys.
struct PrefabLibraryComponent : Behaviour, IComponent {
  OrderedMap<std::string, Ref<GameObject>> Prefabs;
  FIELDS(Behaviour, Prefabs)
};

/// On a battle object: the key of its prefab.
struct PrefabKeyComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
// These two components select another look for a battle object.
struct PrefabVariantComponent : PlainComponent, SharedMarker {
  std::string Variant;
  FIELDS(PlainComponent, Variant)
};
struct PrefabStyle {
  std::string Name;
  RECORD(Name)
};
struct PrefabStyleComponent : PlainComponent, SharedMarker {
  PrefabStyle Style;
  FIELDS(PlainComponent, Style)
};

/// On a battle object whose prefab is missing on this map. The object stays invisible.
struct PrefabMissingMarker : PlainComponent {};

/// The keys that the game itself knows.
struct PrefabKeys {
  static constexpr std::string_view Mine = "mine", MineVariant = "mine_winter", MineStyle = "mine_gold";
  static constexpr std::string_view Beacon = "beacon", BeaconVariant = "beacon_winter";
  static constexpr std::string_view Companion = "drone", CompanionVariant = "drone_winter";
  static constexpr std::string_view GroundObject = "shield", ReadyLight = "ready_light";
  static constexpr std::string_view VariantText = "winter", StyleText = "gold";

  /// Copies the map's prefab with this key. If there is none, logs a warning, adds PrefabMissingMarker and returns
  /// null.
  static Ref<GameObject> Copy(const PrefabLibraryComponent& library, std::string_view key, IEntity& entity);
};

}  // namespace game
