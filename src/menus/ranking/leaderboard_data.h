#pragma once

#include "framework/component.h"
#include "framework/entity.h"

namespace game {

/// An entry of the leaderboard. The server decides the order of the entries.
struct OrderedEntryRecord {
  EntityId Id = 0;
  double DoubleValue = 0;
  std::int32_t IntValue = 0;
  std::int64_t LongValueA = 0, LongValueB = 0;
  RECORD(Id, DoubleValue, IntValue, LongValueA, LongValueB)

  std::string ToText() const {
    return FormatText("{0} {1} {2} {3} {4}", Id, DoubleValue, IntValue, LongValueA, LongValueB);
  }
};

/// On the entity of an entry that has a place in the list.
struct EntryPositionComponent : PlainComponent {
  EntryPositionComponent() = default;
  EntryPositionComponent(const OrderedEntryRecord& entry, std::int32_t index) : Entry(entry), Index(index) {}
  OrderedEntryRecord Entry;
  std::int32_t Index = 0;
  FIELDS(PlainComponent, Entry, Index)
};

}  // namespace game
