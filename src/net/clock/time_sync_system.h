#pragma once

#include "framework/system.h"
#include "net/clock/server_clock.h"
#include "net/clock/time_sync.h"

namespace game {

/// Answers the server's time requests, and adjusts the server clock to the results.
class ServerTimeSyncSystem : public EntityLookup {
 public:
  struct SyncNode : Node {
    Has<TimeSyncState> State;
  };

  ServerTimeSyncSystem();
  void OnTimeSyncRequest(TimeSyncRequestEvent& request, SyncNode& node);
  void OnTimeSyncResult(TimeSyncResultEvent& result, SyncNode& node);

  static inline Injected<ITimeSource> Clock;
  static inline Injected<IServerClock> ServerClock;
};

}  // namespace game
