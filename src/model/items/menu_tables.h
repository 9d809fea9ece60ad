#pragma once

#include "framework/component.h"

namespace game {

// The tables of the menu. Each table has its own entity, which is created from the configuration at the start.

/// Points that an item needs for each next level.
struct UpgradePointsComponent : PlainComponent {
  std::vector<std::int32_t> Points;
  FIELDS(PlainComponent, Points)
};

struct CurrencyTableComponent : PlainComponent {
  std::vector<std::string> IconKeys;  // indexed by the number of the currency
  FIELDS(PlainComponent, IconKeys)
};

struct RankNamesComponent : PlainComponent {
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};

}  // namespace game
