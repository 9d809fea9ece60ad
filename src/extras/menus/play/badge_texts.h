/*
 * Holds a pair of texts in an event and in a component with matching fields, so one can be copied
 * to the other.
 */
#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

struct TextPairChangedEvent : EcsEvent, SharedMarker {
  std::string First, Second;
  FIELDS(EcsEvent, First, Second)
};
struct BadgeTextsComponent : PlainComponent, SharedMarker {
  std::string First, Second;
  FIELDS(PlainComponent, First, Second)
};

}  // namespace game
