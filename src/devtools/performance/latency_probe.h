#pragma once

#include "devtools/performance/sample_statistics.h"
#include "framework/component.h"
#include "framework/engine/event_builder.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the session: how long the server takes to answer.
struct LatencyStats : PlainComponent, LatencySamples {
  ScheduledEvent Schedule;
  float LastProbeTime = 0;
};

struct LatencyTickEvent : EcsEvent {};  // it is time for a probe

// One round trip. The times are seconds on this machine's clock.
struct LatencyProbeEvent : EcsEvent, SharedMarker {
  float SentTime = 0;
  FIELDS(EcsEvent, SentTime)
};
struct LatencyEchoEvent : EcsEvent, SharedMarker {  // from the server
  float SentTime = 0;
  FIELDS(EcsEvent, SentTime)
};
struct LatencyReplyEvent : EcsEvent, SharedMarker {  // tells the server the result
  float SentTime = 0, ReceivedTime = 0;
  FIELDS(EcsEvent, SentTime, ReceivedTime)
};

}  // namespace game
