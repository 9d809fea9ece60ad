/*
 * Orders items by one amount each: the first positive price, else the stack count, else the amount
 * of the market item that an owned item links to.
 */
#include "extras/menus/items/entity_amount_comparer.h"

#include "framework/system.h"
#include "model/items/item_components.h"

namespace game {

std::optional<std::int32_t> EntityAmountComparer::AmountOf(const IEntity& entity) {
  if (auto* price = entity.TryGetComponentOf<PrimaryPriceComponent>(); price && price->Price > 0) return price->Price;
  if (auto* price = entity.TryGetComponentOf<SecondaryPriceComponent>(); price && price->Price > 0) return price->Price;
  // A stack settles the result, so a count of 0 means no amount and the market link is not tried.
  if (auto* stack = entity.TryGetComponentOf<StackComponent>()) {
    return stack->Count > 0 ? std::optional(stack->Count) : std::nullopt;
  }
  auto* link = entity.TryGetComponentOf<ItemLinkComponent>();
  if (!link || !entity.HasComponentOf<OwnedMarker>() || !EntityLookup::HasEntity(link->MarketId)) return std::nullopt;
  return AmountOf(EntityLookup::GetEntityById(link->MarketId));
}

int EntityAmountComparer::Compare(const IEntity* x, const IEntity* y) {
  if (!x || !y) return 0;
  const auto first = AmountOf(*x), second = AmountOf(*y);
  // An empty optional is less than any number, including a negative one.
  return first < second ? -1 : first > second ? 1 : 0;
}

}  // namespace game
