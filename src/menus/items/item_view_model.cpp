#include "menus/items/item_view_model.h"

#include "framework/engine/event_dispatch.h"
#include "menus/items/item_components.h"
#include "menus/items/item_events.h"

namespace game {

REGISTER(ItemTextComponent);
REGISTER(ItemIconComponent);
REGISTER(PrimaryPriceComponent);
REGISTER(SecondaryPriceComponent);
REGISTER(CategoryMarker3);
REGISTER(LinkRouteBComponent);
REGISTER(CategoryMarker5);
REGISTER(VariantMarker);

std::string ItemViewModel::Name() const {
  auto market = MarketEntity();
  return market ? market->GetComponentOf<ItemTextComponent>().Name : std::string();
}

std::int32_t ItemViewModel::ApplyDiscount(std::int32_t price) const {
  auto base = static_cast<std::int32_t>(static_cast<std::uint32_t>(PriceExtra) + static_cast<std::uint32_t>(price));
  if (DiscountPercent <= 0) return base;
  return TruncToInt32(static_cast<float>(100 - DiscountPercent) * (static_cast<float>(base) / 100.0f));
}
std::int32_t ItemViewModel::PrimaryPrice() const {
  return ApplyDiscount(MarketEntity()->GetComponentOf<PrimaryPriceComponent>().Price);
}
std::int32_t ItemViewModel::SecondaryPrice() const {
  return ApplyDiscount(MarketEntity()->GetComponentOf<SecondaryPriceComponent>().Price);
}
std::int32_t ItemViewModel::PrimaryFullPrice() const {
  auto& price = MarketEntity()->GetComponentOf<PrimaryPriceComponent>();
  return price.FullPrice != 0 ? price.FullPrice : price.Price;
}
std::int32_t ItemViewModel::SecondaryFullPrice() const {
  auto& price = MarketEntity()->GetComponentOf<SecondaryPriceComponent>();
  return price.FullPrice != 0 ? price.FullPrice : price.Price;
}

void ItemViewModel::QueryServiceForItem() const {
  auto item = OwnedItem ? OwnedItem : MarketEntity();
  EventDispatch::ScheduleNew<ItemSelectedEvent>(item.get());
}

}  // namespace game
