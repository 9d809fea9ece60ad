#pragma once

#include "framework/entity.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

// On an item of the market, together with a CostRule.

/// Discount on the first copy, for a player who does not own the item.
struct FirstEntryBonusComponent : PlainComponent, SharedMarker {
  std::int32_t Percent = 0;
  FIELDS(PlainComponent, Percent)
};

struct EntryRefreshEvent : EcsEvent {};  // to an item: calculates its price again

// On each owned copy of an item.

struct OwnerIdComponent : PlainComponent, SharedMarker {
  EntityId Owner = 0;
  FIELDS(PlainComponent, Owner)
};
struct CostExemptComponent : PlainComponent, SharedMarker {};  // this copy does not raise the price of the next one

}  // namespace game
