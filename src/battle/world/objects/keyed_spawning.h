#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the root of a map: what battle objects look like, by their keys.
struct PrefabLibraryComponent : Behaviour, IComponent {
  OrderedMap<std::string, Ref<GameObject>> Prefabs;
  FIELDS(Behaviour, Prefabs)
};

/// The battle object that has this looks like the prefab with this key.
struct PrefabKeyComponent : PlainComponent, SharedMarker {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
// Two ways to get another look for the same object.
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

/// On what the map has no prefab for: it stays invisible.
struct PrefabMissingMarker : PlainComponent {};

/// The keys that the game itself knows.
struct PrefabKeys {
  static constexpr std::string_view Mine = "mine", MineVariant = "mine_winter", MineStyle = "mine_gold";
  static constexpr std::string_view Beacon = "beacon", BeaconVariant = "beacon_winter";
  static constexpr std::string_view Companion = "drone", CompanionVariant = "drone_winter";
  static constexpr std::string_view GroundObject = "shield", ReadyLight = "ready_light";
  static constexpr std::string_view VariantText = "winter", StyleText = "gold";

  /// A copy of the map's prefab with this key. None, a line in the log and a mark on the entity when there is none.
  static Ref<GameObject> Copy(const PrefabLibraryComponent& library, std::string_view key, IEntity& entity);
};

}  // namespace game
