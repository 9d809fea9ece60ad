/*
 * Measures how long a message to the server and back takes. A periodic tick on the session's
 * entity sends a probe with the current time, the echo brings that time back, and the difference
 * to the time of arrival goes into LatencyStats. Both times come from this machine, so its clock
 * need not agree with the server's.
 */
#include "devtools/performance/latency_probe.h"

#include "framework/engine/event_scheduler.h"
#include "framework/system.h"
#include "model/session.h"
#include "services/loop/game_time.h"

namespace game {

REGISTER(LatencyProbeEvent);
REGISTER(LatencyEchoEvent);
REGISTER(LatencyReplyEvent);

namespace {

/// Measures round trips to the server during the session.
class LatencyProbeSystem : public EntityLookup {
 public:
  static constexpr float TickSeconds = 10, ShortestPause = 5, LongestLatency = 10;

  struct ProbedNode : Node {
    Has<SessionComponent> Session;
  };
  struct StatsNode : Node {
    Has<LatencyStats> Stats;
  };

  LatencyProbeSystem() {
    On<&LatencyProbeSystem::OnProbedAdded>();
    On<&LatencyProbeSystem::OnProbeTick>();
    On<&LatencyProbeSystem::OnProbeReply>();
    On<&LatencyProbeSystem::OnProbedRemoved>();
    OnLate<&LatencyProbeSystem::OnStatsRemoved>();
  }

  void OnProbedAdded(ComponentAddedEvent&, ProbedNode& probed) {
    const ScheduledEvent ticks = NewEventOfType<LatencyTickEvent>().AttachNode(probed).SchedulePeriodic(TickSeconds);
    probed.Entity->AddComponentOf<LatencyStats>([&](LatencyStats& stats) { stats.Schedule = ticks; });
  }

  void OnProbeTick(LatencyTickEvent&, StatsNode& probed) {
    const float now = GameTime::Now().Seconds;
    // Keeps probes at least 5 seconds apart, even if ticks come closer together: after a probe at
    // 20, a tick at 24 is skipped.
    if (now < probed.Stats->LastProbeTime + ShortestPause) return;
    LatencyProbeEvent probe;
    probe.SentTime = probed.Stats->LastProbeTime = now;
    ScheduleEventOnNode(probe, probed);
  }

  void OnProbeReply(LatencyEchoEvent& echo, StatsNode& probed) {
    LatencyReplyEvent reply;
    reply.SentTime = echo.SentTime;
    reply.ReceivedTime = GameTime::Now().Seconds;
    // Stores whole milliseconds from 0 to 10000: sent at 12 and received at 12.25 adds 250. The
    // reply carries the times without these limits.
    probed.Stats->Add(TruncToInt32(Mathf::Clamp(reply.ReceivedTime - reply.SentTime, 0.0f, LongestLatency) * 1000));
    ScheduleEventOnNode(reply, probed);
  }

  void OnProbedRemoved(ComponentRemovedEvent&, ProbedNode&, Self<StatsNode> probed) {
    probed->Stats->Schedule.Task().Cancel();
  }
  // Subscribed as late, so that the schedule is cancelled while the stats that hold it are still
  // there.
  void OnStatsRemoved(ComponentRemovedEvent&, ProbedNode& probed) {
    probed.Entity->RemoveComponentIfPresent<LatencyStats>();
  }
};

}  // namespace

INSTALL("ExtensionInstaller.Install", 500, LatencyProbeSystem);

}  // namespace game
