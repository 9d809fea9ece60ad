/*
 * Computes what the next copy costs under a CostRule.
 */
#include "model/items/reward_components.h"

namespace game {

REGISTER(CostRule);

std::int32_t CostRule::CostOf(std::int32_t owned) const {
  if (owned < FreeCount) return 0;
  // With 3 free copies and a step of 10, owning 4 gives (4 + 1 - 3) * 10 = 20.
  const std::int32_t cost = WrapMul(WrapAdd(WrapAdd(owned, 1), WrapMul(-1, FreeCount)), StepCost);
  return CostCap <= 0 || cost < CostCap ? cost : CostCap;
}

}  // namespace game
