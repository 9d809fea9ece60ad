#include "menus/items/item_view_model.h"

#include "framework/engine/event_dispatch.h"
#include "menus/items/item_components.h"
#include "menus/items/item_events.h"

namespace game {

REGISTER(ItemTextComponent);

std::string ItemViewModel::Name() const {
  auto market = MarketEntity();
  return market ? market->GetComponentOf<ItemTextComponent>().Name : std::string();
}

void ItemViewModel::QueryServiceForItem() const {
  auto item = OwnedItem ? OwnedItem : MarketEntity();
  EventDispatch::ScheduleNew<ItemSelectedEvent>(item.get());
}

}  // namespace game
