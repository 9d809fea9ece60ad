#pragma once

#include "menus/upgrades/stats/stat_bars.h"

namespace game {

/// How far the modules in the slots are upgraded, before a module joins them and after.
struct UpgradeFractions {
  float HullWithout = 0, WeaponWithout = 0, HullWith = 0, WeaponWith = 0;
};

/// The modules in the slots, by their kinds.
class ModulePartition {
 public:
  /// The target counts once, in a slot or not; the module whose place it takes does not. Either may be none.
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
