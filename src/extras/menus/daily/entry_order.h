#pragma once

#include "menus/daily/daily_entries.h"

namespace game {

// Decides the order of two daily rewards.

struct EntryCountsComponent : PlainComponent, SharedMarker {
  std::optional<ItemCounts> Counts;
  FIELDS(PlainComponent, Counts)
};
/// To a daily entry: asks which of two rewards comes first. The answer is an EntryOrderEvent to the same entry.
struct EntryOrderRequestEvent : EcsEvent {
  EntityId First = 0, Second = 0;
};
struct EntryOrderEvent : EcsEvent {
  std::int32_t First = 0, Second = 0;  // the reward with the lower number comes first
};

}  // namespace game
