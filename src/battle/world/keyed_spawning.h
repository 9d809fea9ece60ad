#pragma once

#include "framework/entity.h"

namespace game {

/// On the root of a map: what battle objects look like, by their keys.
struct PrefabLibraryComponent : Behaviour, IComponent {
  OrderedMap<std::string, Ref<GameObject>> Prefabs;
  FIELDS(Behaviour, Prefabs)
};

/// The battle object with this key appears as soon as this arrives.
struct PrefabKeyComponent : PlainComponent {
  std::string Key;
  FIELDS(PlainComponent, Key)
};
// Two ways to get another look for the same object.
struct PrefabVariantComponent : PlainComponent {
  std::string Variant;
  FIELDS(PlainComponent, Variant)
};
struct PrefabStyle {
  std::string Name;
  RECORD(Name)
};
struct PrefabStyleComponent : PlainComponent {
  PrefabStyle Style;
  FIELDS(PlainComponent, Style)
};

/// The keys that the game itself knows.
struct PrefabKeys {
  static constexpr std::string_view Mine = "mine", MineVariant = "mine_winter", MineStyle = "mine_gold";
  static constexpr std::string_view Beacon = "beacon", BeaconVariant = "beacon_winter";
  static constexpr std::string_view Companion = "drone", CompanionVariant = "drone_winter";
  static constexpr std::string_view GroundObject = "shield";
  static constexpr std::string_view VariantText = "winter", StyleText = "gold";
};

}  // namespace game
