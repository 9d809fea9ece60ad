#pragma once

#include "framework/component.h"

namespace game {

// The tables of the menu. Each stands on an entity of its own, which is made from the configuration at the start.

/// The points that lead from each level of an item to the next.
struct UpgradePointsComponent : PlainComponent {
  std::vector<std::int32_t> Points;
  FIELDS(PlainComponent, Points)
};

struct CurrencyTableComponent : PlainComponent {
  std::vector<std::string> IconKeys;  // by the number of the currency
  FIELDS(PlainComponent, IconKeys)
};

struct RankNamesComponent : PlainComponent {
  std::vector<std::string> Names;
  FIELDS(PlainComponent, Names)
};

}  // namespace game
