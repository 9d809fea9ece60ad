#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Data of popups. The server adds the data to the user, which opens the popup, and removes the data when the popup
// closes.

struct CounterPopupData : PlainComponent, SharedMarker {
  std::int64_t First = 0, Second = 0;
  FIELDS(PlainComponent, First, Second)
};
struct TextPopupData : PlainComponent, SharedMarker {};  // opens the popup with the rules of the game

/// With a RewardPopupHeader, the popup lists `Items`. Without a header, it shows `SecondItems` in a grid below the icon
/// of `Item`.
struct RewardPopupData : PlainComponent, SharedMarker {
  OrderedMap<EntityId, std::int32_t> Items;
  EntityId Item = 0;  // item above the grid
  OrderedMap<EntityId, std::int32_t> SecondItems;
  FIELDS(PlainComponent, Items, Item, SecondItems)
};
struct RewardPopupHeader : PlainComponent, SharedMarker {
  std::string IconKey, Title, Subtitle;
  FIELDS(PlainComponent, IconKey, Title, Subtitle)
};

/// The first `FreeCount` copies are free. Each further copy costs one step more, up to the cap.
struct CostRule : PlainComponent, SharedMarker {
  std::int32_t FreeCount = 0, StepCost = 0, CostCap = 0;  // no cap if `CostCap` is not positive
  FIELDS(PlainComponent, FreeCount, StepCost, CostCap)

  std::int32_t CostOf(std::int32_t owned) const;
};

}  // namespace game
