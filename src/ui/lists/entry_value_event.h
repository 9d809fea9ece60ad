#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To an entry with progress, such as a step of a reward track: the server has sent a new value.
struct EntryValueEvent : EcsEvent, SharedMarker {
  std::int32_t Counter = 0;
  double Value = 0;
  FIELDS(EcsEvent, Counter, Value)
};

}  // namespace game
