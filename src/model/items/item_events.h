#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To an item that the player looks at: the owned one, else the one on the market.
struct ItemSelectedEvent : EcsEvent {};

// To the server, on the user and the item of the market.
struct PurchaseItemEvent : EcsEvent, SharedMarker {
  std::int32_t Quantity = 0, Price = 0;
  FIELDS(EcsEvent, Quantity, Price)
};
struct PurchaseItemSecondaryEvent : EcsEvent, SharedMarker {
  std::int32_t Quantity = 0, Price = 0;  // of them all
  FIELDS(EcsEvent, Quantity, Price)
};

// To the server, on the owned item.
struct MountItemEvent : EcsEvent, SharedMarker {
  FIELDS(EcsEvent)
  bool Done = false;  // by a handler at this machine, without waiting for the server
};
struct OpenContainerEvent : EcsEvent, SharedMarker {};

// From the server, on the owned item.
struct ItemCountChangedEvent : EcsEvent, SharedMarker {
  std::int64_t Count = 0;  // that the player has now
  FIELDS(EcsEvent, Count)
};

struct RewardItem {
  std::int64_t EntityId = 0;  // on the market
  std::int32_t Count = 0;
  RECORD(EntityId, Count)
};
/// From the server, on the user: what was in a container.
struct RewardsReceivedEvent : EcsEvent, SharedMarker {
  std::vector<RewardItem> Items;
  FIELDS(EcsEvent, Items)
};

/// On the user: the player wants to get what is missing of the first currency.
struct CurrencyShortfallEvent : EcsEvent {
  std::int64_t Amount = 0;
  FIELDS(EcsEvent, Amount)
};
/// On the user: the player lacked the second currency for a purchase.
struct PurchaseDialogBackEvent : EcsEvent {};

/// To an offer of items.
struct DiscountQuery : EcsEvent {
  float Discount = 0;  // the answer; 0.25: a quarter off
  FIELDS(EcsEvent, Discount)
};

/// The player has bought something from a grid of cards, or decided not to.
struct ItemCardsChangedEvent : EcsEvent {};

/// To the engine's shared target: which of the two mounted items the menu is about.
struct ItemListModeEvent : EcsEvent {
  std::uint8_t Mode = 0;  // 0 the hull, 1 the weapon
  FIELDS(EcsEvent, Mode)
};

}  // namespace game
