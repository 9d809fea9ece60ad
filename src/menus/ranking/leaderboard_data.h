#pragma once

#include "framework/component.h"
#include "framework/entity.h"

namespace game {

/// An entry of a list whose order the server decides.
struct OrderedEntryRecord {
  EntityId Id = 0;
  double DoubleValue = 0;
  std::int32_t IntValue = 0;
  std::int64_t LongValueA = 0, LongValueB = 0;  // A: its place, in a list that begins further down
  RECORD(Id, DoubleValue, IntValue, LongValueA, LongValueB)

  std::string ToText() const {
    return FormatText("{0} {1} {2} {3} {4}", Id, DoubleValue, IntValue, LongValueA, LongValueB);
  }
};

/// On the entity of an entry that has its place in the list.
struct EntryPositionComponent : PlainComponent {
  EntryPositionComponent() = default;
  EntryPositionComponent(const OrderedEntryRecord& entry, std::int32_t index) : Entry(entry), Index(index) {}
  OrderedEntryRecord Entry;
  std::int32_t Index = 0;
  FIELDS(PlainComponent, Entry, Index)
};

}  // namespace game
