#pragma once

#include "devtools/performance/sample_statistics.h"
#include "framework/component.h"
#include "framework/engine/event_builder.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the session: the durations of round trips to the server.
struct LatencyStats : PlainComponent, LatencySamples {
  ScheduledEvent Schedule;
  float LastProbeTime = 0;
};

struct LatencyTickEvent : EcsEvent {};  // starts a measurement

// Events of one round trip. Times are in seconds of this machine's clock.
struct LatencyProbeEvent : EcsEvent, SharedMarker {
  float SentTime = 0;
  FIELDS(EcsEvent, SentTime)
};
struct LatencyEchoEvent : EcsEvent, SharedMarker {  // sent by the server
  float SentTime = 0;
  FIELDS(EcsEvent, SentTime)
};
struct LatencyReplyEvent : EcsEvent, SharedMarker {  // reports the result to the server
  float SentTime = 0, ReceivedTime = 0;
  FIELDS(EcsEvent, SentTime, ReceivedTime)
};

}  // namespace game
