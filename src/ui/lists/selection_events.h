#pragma once

// What lists, strips and toggles tell the entities that they show or belong to.

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "services/math/int_range.h"

namespace game {

struct RowSelectedEvent : EcsEvent {};                              // to the entity of a row or card
struct ListSelectedComponent : PlainComponent {};                   // on the entity of the selected row
struct SelectionKeeperComponent : PlainComponent, SharedMarker {};  // its entity stays selected when its row goes

/// Other rows exist now; the new ones are empty.
struct ListRowsChangedEvent : EcsEvent {
  IntRange PreviousRange, Range;
  FIELDS(EcsEvent, PreviousRange, Range)
};

/// Other places lie under the viewport, whether there are items for them or not.
struct ListVisibleRangeEvent : EcsEvent {
  explicit ListVisibleRangeEvent(IntRange range = {}) : Range(range) {}
  IntRange Range;
  FIELDS(EcsEvent, Range)
};

struct ListEdgeEvent : EcsEvent {};    // the list has reached or left one of its ends
struct StripEmptyEvent : EcsEvent {};  // a strip has no cards

}  // namespace game
