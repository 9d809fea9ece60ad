/*
 * Checks when deadlines and delayed signals are sent, by counting their events in a system that
 * the engine creates. World time moves only in Run(), so the sums of its calls decide what is due.
 */
#include "extras/battle/world/timed_signals.h"

#include <gtest/gtest.h>

#include "framework/system.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleWorld;

namespace {

/// Counts the events that arrive.
struct SignalLogSystem : EntityLookup {
  SignalLogSystem() {
    On<&SignalLogSystem::Reached>();
    On<&SignalLogSystem::Signalled>();
    // The counters are static and would keep their values from an earlier world, so each new
    // system starts them at 0.
    Deadlines = Signals = 0;
  }
  void Reached(DeadlineReachedEvent&, Node&) { ++Deadlines; }
  void Signalled(DelayedSignalEvent&, Node&) { ++Signals; }
  static inline int Deadlines, Signals;
};

}  // namespace

TEST(TimedSignals, DeadlinesAndDelayedSignalsAreSentInTime) {
  BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<SignalLogSystem>(); });
  world.Engine().CreateEntity("Thing").AddComponentOf<DeadlineComponent>(
      [](auto& watch) { watch.Deadline = GameTime::Now() + 3.5f; });
  // 3.5 - 2.4 = 1.1 s are left, just more than a second. After the next run 0.3 s are left, and
  // the event has been sent.
  world.Run(2.4f);
  EXPECT_EQ(SignalLogSystem::Deadlines, 0);
  world.Run(0.8f);
  EXPECT_EQ(SignalLogSystem::Deadlines, 1) << "up to a second early";
  // The deadline is not set here, and the event comes while the component is added, without
  // another frame.
  world.Engine().CreateEntity("Thing").AddComponentOf<DeadlineComponent>();
  EXPECT_EQ(SignalLogSystem::Deadlines, 2) << "it had passed already";

  IEntity& kept = world.Engine().CreateEntity("Thing");
  IEntity& cancelled = world.Engine().CreateEntity("Thing");
  for (IEntity* each : {&kept, &cancelled}) {
    each->AddComponentOf<DelayedSignalComponent>([](auto& signal) { signal.Delay = 1; });
  }
  EXPECT_TRUE(kept.HasComponentOf<SignalPendingMarker>());
  // Removing the component before its second is over takes the pending marker away, so only the
  // other entity sends its signal.
  cancelled.RemoveComponentOf<DelayedSignalComponent>();
  EXPECT_FALSE(cancelled.HasComponentOf<SignalPendingMarker>());
  world.Run(1.1f);
  EXPECT_FALSE(kept.HasComponentOf<SignalPendingMarker>());
  EXPECT_EQ(SignalLogSystem::Signals, 1);
  // The component stays after its signal and is only marked as done.
  EXPECT_TRUE(kept.GetComponentOf<DelayedSignalComponent>().Done);
}
