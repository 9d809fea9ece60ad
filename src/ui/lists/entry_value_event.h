#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To an entry, from the server: the entry has a new value.
struct EntryValueEvent : EcsEvent, SharedMarker {
  std::int32_t Counter = 0;
  double Value = 0;
  FIELDS(EcsEvent, Counter, Value)
};

}  // namespace game
