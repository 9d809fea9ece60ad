#pragma once

#include "menus/upgrades/stats/stat_bars.h"

namespace game {

/// How far the hull and the weapon are upgraded, without and with one further module.
struct UpgradeFractions {
  float HullWithout = 0, WeaponWithout = 0, HullWith = 0, WeaponWith = 0;
};

/// Separates the modules in the slots into those for the hull and those for the weapon.
class ModulePartition {
 public:
  /// Counts `target` once, whether it is in a slot or not. Ignores `replaced`. Both are optional.
  explicit ModulePartition(IEntity* target = nullptr, const IEntity* replaced = nullptr);

  float WithoutTarget(std::uint8_t kind, const SlotLevelTable& table) const;
  float WithTarget(std::uint8_t kind, const SlotLevelTable& table, std::int32_t furtherLevels = 0) const;
  UpgradeFractions Fractions(const SlotLevelTable& table) const;

 private:
  struct Module {
    bool IsForWeapon = false;
    LevelSelection Selection;
  };
  static Module Describe(IEntity& module);
  std::vector<LevelSelection> Selections(std::uint8_t kind) const;

  std::vector<Module> others;
  std::optional<Module> target;
};

}  // namespace game
