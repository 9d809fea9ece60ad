#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Popups that the server opens by giving the user their data. It takes that away when it hears of the closing.

struct CounterPopupData : PlainComponent, SharedMarker {
  std::int64_t First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
};
struct TextPopupData : PlainComponent, SharedMarker {};  // the rules

/// With a header its items are shown as a list; without one, the second ones in a grid below the icon of the item.
struct RewardPopupData : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int32_t> Items;
  EntityId Item = 0;  // of the grid
  OrderedMap<EntityId, std::int32_t> SecondItems;
  FIELDS(PlainComponent, Items, Item, SecondItems)
};
struct RewardPopupHeader : PlainComponent, SharedMarker {
  std::string IconKey, Title, Subtitle;
  FIELDS(PlainComponent, IconKey, Title, Subtitle)
};

}  // namespace game
