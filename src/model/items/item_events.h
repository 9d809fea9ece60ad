#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To the item that the player looks at: the owned item, or the market's item if the player does not own it.
struct ItemSelectedEvent : EcsEvent {};

// To the server, with the user and the item of the market as targets.
struct PurchaseItemEvent : EcsEvent, SharedMarker {
  std::int32_t Quantity = 0, Price = 0;
  FIELDS(EcsEvent, Quantity, Price)
};
struct PurchaseItemSecondaryEvent : EcsEvent, SharedMarker {
  std::int32_t Quantity = 0, Price = 0;  // the price of all items together
  FIELDS(EcsEvent, Quantity, Price)
};

// To the server, with the owned item as target.
struct MountItemEvent : EcsEvent, SharedMarker {
  FIELDS(EcsEvent)
  bool Done = false;  // true if a handler on this machine has mounted it without waiting for the server
};
struct OpenContainerEvent : EcsEvent, SharedMarker {};

// From the server, on the owned item.
struct ItemCountChangedEvent : EcsEvent, SharedMarker {
  std::int64_t Count = 0;  // new total
  FIELDS(EcsEvent, Count)
};

struct RewardItem {
  std::int64_t EntityId = 0;  // id of the item on the market
  std::int32_t Count = 0;
  RECORD(EntityId, Count)
};
/// From the server, on the user: the content of an opened container.
struct RewardsReceivedEvent : EcsEvent, SharedMarker {
  std::vector<RewardItem> Items;
  FIELDS(EcsEvent, Items)
};

/// On the user: the player wants to get the missing amount of the first currency.
struct CurrencyShortfallEvent : EcsEvent {
  std::int64_t Amount = 0;
  FIELDS(EcsEvent, Amount)
};
/// On the user: a purchase failed because the second currency was missing.
struct PurchaseDialogBackEvent : EcsEvent {};

/// Asks an offer of items for its discount.
struct DiscountQuery : EcsEvent {
  float Discount = 0;  // the result; 0.25 is a discount of 25 %
  FIELDS(EcsEvent, Discount)
};

/// Tells lists of item cards to update, for example after a purchase.
struct ItemCardsChangedEvent : EcsEvent {};

/// To the engine's shared target: selects the mounted item that the menu shows.
struct ItemListModeEvent : EcsEvent {
  std::uint8_t Mode = 0;  // 0 the hull, 1 the weapon
  FIELDS(EcsEvent, Mode)
};

}  // namespace game
