#pragma once

// Events and components that lists, card strips and toggles use for selection.

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "services/math/int_range.h"

namespace game {

struct RowSelectedEvent : EcsEvent {};                              // to the entity of a row or card
struct ListSelectedComponent : PlainComponent {};                   // on the entity of the selected row
struct SelectionKeeperComponent : PlainComponent, SharedMarker {};  // keeps an entity selected when its row is removed

/// To the entity of a list: the list has added or removed rows. New rows are empty.
struct ListRowsChangedEvent : EcsEvent {
  IntRange PreviousRange, Range;
  FIELDS(EcsEvent, PreviousRange, Range)
};

/// To the entity of a list: other positions are visible now, with or without items.
struct ListVisibleRangeEvent : EcsEvent {
  explicit ListVisibleRangeEvent(IntRange range = {}) : Range(range) {}
  IntRange Range;
  FIELDS(EcsEvent, Range)
};

struct ListEdgeEvent : EcsEvent {};    // a list has reached or left one of its ends
struct StripEmptyEvent : EcsEvent {};  // a strip has no cards

}  // namespace game
