/*
 * Keeps the local copy of the server's time accurate through a three-step exchange. The server's
 * request is answered with the local time and the request's tag, and that local time is stored in
 * the node's `TimeSyncState`. The result handler needs the stored value to estimate the offset,
 * which it then hands to the server clock.
 */
#include "net/clock/time_sync_system.h"

#include "services/loop/game_time.h"

namespace game {

REGISTER(ServerTimeValue);
REGISTER(TimeSyncState);
REGISTER(TimeSyncRequestEvent);
REGISTER(TimeSyncReplyEvent);
REGISTER(TimeSyncResultEvent);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ServerTimeSyncSystem);

ServerTimeSyncSystem::ServerTimeSyncSystem() {
  On<&ServerTimeSyncSystem::OnTimeSyncRequest>();
  On<&ServerTimeSyncSystem::OnTimeSyncResult>();
}

void ServerTimeSyncSystem::OnTimeSyncRequest(TimeSyncRequestEvent& request, SyncNode& node) {
  const float now = Clock->RealtimeSinceStartup();
  Logger->Info(FormatText("The server compares clocks: {0} at local time {1} s", request.ServerTimeMs, now));
  TimeSyncReplyEvent reply;
  reply.ClientTime = now;
  reply.Tag = request.Tag;
  ScheduleEventOnNode(reply, node);
  node.State->LastServerTimeMs = request.ServerTimeMs;
  node.State->LastLocalTime = now;
}

void ServerTimeSyncSystem::OnTimeSyncResult(TimeSyncResultEvent& result, SyncNode& node) {
  // The server's time belongs to the moment half-way between the request and the result.
  const float now = Clock->RealtimeSinceStartup();
  // With a request at 2 s, a result at 2.5 s and the server time 10000 ms, the midpoint is 2250 ms
  // and the offset 7750.
  const std::int64_t estimate =
      game::ServerClock::Difference(result.ServerTimeMs, TruncToInt64((now + node.State->LastLocalTime) * 1000 * 0.5f));
  Logger->Info(FormatText("The server's time {0} ms gives the offset {1} ms", result.ServerTimeMs, estimate));
  const std::int64_t error = game::ServerClock::Difference(estimate, ServerClock->OffsetMs());
  // An error of exactly 5000 ms is still corrected slowly, over 50 s; a larger one exceeds what
  // `Correct` can cover, so the offset jumps.
  if (error > game::ServerClock::MaxCorrectionMs || error < -game::ServerClock::MaxCorrectionMs) {
    ServerClock->SetOffset(estimate);
  } else {
    ServerClock->Correct(estimate);
  }
}

}  // namespace game
