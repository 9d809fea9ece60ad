#pragma once

#include "framework/entity.h"
#include "model/items/item_events.h"

namespace game {

// Entries of the store that an `ItemStatsPanel` can show.

/// A bundle of items and money.
struct RewardBundleComponent : PlainComponent, SharedMarker {
  std::vector<RewardItem> Items;
  std::int64_t Amount = 0;  // amount of the second currency
  std::string Subtitle;
  FIELDS(PlainComponent, Items, Amount, Subtitle)
};

/// On a store entry for an item of the market that costs the second currency.
struct PurchasableEntryComponent : PlainComponent, SharedMarker {
  EntityId ItemId = 0;
  bool IsForWeapon = false;
  FIELDS(PlainComponent, ItemId, IsForWeapon)
};

}  // namespace game
