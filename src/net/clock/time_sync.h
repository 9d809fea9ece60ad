#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The server's time. It is the first value that the server sends.
struct ServerTimeValue : Described, SharedMarker {
  std::int64_t Milliseconds = 0;
  FIELDS(Described, Milliseconds)
};

/// On the entity that the server uses to compare its clock with the client's.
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
  std::int32_t Tag = 0;  // copied from the request
  FIELDS(EcsEvent, ClientTime, Tag)
};
struct TimeSyncResultEvent : EcsEvent, SharedMarker {  // from the server
  std::int64_t ServerTimeMs = 0;
  FIELDS(EcsEvent, ServerTimeMs)
};

}  // namespace game
