#pragma once

#include "framework/entity.h"

namespace game {

/// Compares items by price or count. Items without either come first. A null item equals every item, so use `SafeSort`.
struct EntityAmountComparer {
  static int Compare(const IEntity* x, const IEntity* y);
  static std::optional<std::int32_t> AmountOf(const IEntity& entity);
};

}  // namespace game
