#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// What the server sends first: its time.
struct ServerTimeValue : Described, SharedMarker {
  std::int64_t Milliseconds = 0;
  FIELDS(Described, Milliseconds)
};

/// Of the entity over which the server compares clocks.
struct TimeSyncState : PlainComponent, SharedMarker {
  std::int64_t LastServerTimeMs = 0;
  float LastLocalTime = 0;
  FIELDS(PlainComponent, LastServerTimeMs, LastLocalTime)
};
struct TimeSyncRequestEvent : EcsEvent, SharedMarker {  // from the server
  std::int64_t ServerTimeMs = 0;
  std::int32_t Tag = 0;
  FIELDS(EcsEvent, ServerTimeMs, Tag)
};
struct TimeSyncReplyEvent : EcsEvent, SharedMarker {
  float ClientTime = 0;
  std::int32_t Tag = 0;  // that of the request
  FIELDS(EcsEvent, ClientTime, Tag)
};
struct TimeSyncResultEvent : EcsEvent, SharedMarker {  // from the server
  std::int64_t ServerTimeMs = 0;
  FIELDS(EcsEvent, ServerTimeMs)
};

}  // namespace game
