#pragma once

#include "framework/entity.h"

namespace game {

/// Orders items by what they cost or count; those without either come first. No strict order: sort with `SafeSort`.
struct EntityAmountComparer {
  static int Compare(const IEntity* x, const IEntity* y);
  static std::optional<std::int32_t> AmountOf(const IEntity& entity);
};

}  // namespace game
