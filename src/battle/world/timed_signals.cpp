/*
 * Runs the clocks and counters that battle entities carry as components. A deadline is checked by
 * an event that schedules itself again after a second; a delayed signal is a single scheduled
 * event, cancelled if its component goes first; shot counts advance on FireEvent and are copied
 * into the events that ask for a number. Two helpers stand apart: a query that handlers can veto,
 * and the age of a time stamp.
 */
#include "battle/world/timed_signals.h"

#include "battle/weapons/firing/fire_events.h"
#include "framework/engine/event_dispatch.h"
#include "framework/system.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(DeadlineComponent);
REGISTER(DelayedSignalComponent);
REGISTER(CountdownReload);
REGISTER(ShotCounter);

// Vetoed is read as soon as the query has been scheduled, so a handler must set it during that
// call.
bool VetoQuery::Ask() { return !EventDispatch::ScheduleNew<VetoQuery>().Vetoed; }

float Elapsed(const TimestampedComponent& stamp) {
  // The cast comes before the division to keep fractions: a stamp of 12500 ms at 20 s gives 7.5.
  return Time::TimeSinceLevelLoad() - static_cast<float>(stamp.CreatedMs) / 1000;
}

namespace {

class DeadlineSystem : public EntityLookup {
 public:
  struct WatchedNode : Node {
    Has<DeadlineComponent> Watch;
    float Remaining() const { return Watch->Deadline - GameTime::Now(); }
  };

  DeadlineSystem() {
    On<&DeadlineSystem::StartWatch>();
    On<&DeadlineSystem::Recheck>();
  }
  void StartWatch(ComponentAddedEvent&, WatchedNode& node) { Check(node, node.Remaining() < 1); }
  // Counts a remainder of exactly 1 as reached, unlike StartWatch. From 3.4 seconds the checks see
  // about 3.4, 2.4, 1.4 and 0.4, and the last one reports. Deadline is read anew each time, so a
  // change before the report still counts.
  void Recheck(DeadlineRecheckEvent&, WatchedNode& node) { Check(node, node.Remaining() <= 1); }

 private:
  void Check(WatchedNode& node, bool isReached) {
    if (isReached) {
      ScheduleEventOfTypeOnNode<DeadlineReachedEvent>(node);
    } else {
      NewEventOfType<DeadlineRecheckEvent>().AttachNode(node).ScheduleDelayed(1);
    }
  }
};

class DelayedSignalSystem : public EntityLookup {
 public:
  struct SignalNode : Node {
    Has<DelayedSignalComponent> Signal;
  };

  DelayedSignalSystem() {
    On<&DelayedSignalSystem::StartDelay>();
    On<&DelayedSignalSystem::Complete>();
    On<&DelayedSignalSystem::Cancel>();
  }
  void StartDelay(ComponentAddedEvent&, SignalNode& node) {
    DelayedSignalComponent& signal = *node.Signal;
    // Has to come before the scheduling below, which uses Delay as this call leaves it.
    MendNumber("the delay of a signal", signal.Delay, 0, 100000, 0);
    signal.StartTime = GameTime::Now();
    node.Entity->AddComponentIfAbsent<SignalPendingMarker>();
    signal.Pending = NewEventOfType<DelayedSignalEvent>().AttachNode(node).ScheduleDelayed(signal.Delay);
  }
  void Complete(DelayedSignalEvent&, SignalNode& node) {
    node.Signal->Done = true;
    node.Entity->RemoveComponentIfPresent<SignalPendingMarker>();
  }
  void Cancel(ComponentRemovedEvent&, SignalNode& node) {
    // After completion the event has come and the marker is gone, so nothing is left to undo.
    if (node.Signal->Done) return;
    // Otherwise the event would still come due and could complete a new signal on the same entity.
    node.Signal->Pending.Task().Cancel();
    node.Entity->RemoveComponentIfPresent<SignalPendingMarker>();
  }
};

class ShotCountSystem : public EntityLookup {
 public:
  struct ReloadNode : Node {
    Has<CountdownReload> Settings;
  };
  struct CountdownNode : Node {
    Has<CountdownReload> Settings;
    Has<CountdownCount> Counter;
  };
  struct CounterNode : Node {
    Has<ShotCounter> Counter;
  };

  ShotCountSystem() {
    On<&ShotCountSystem::AddCount>();
    On<&ShotCountSystem::StepCountdown>();
    On<&ShotCountSystem::CountShot>();
    On<&ShotCountSystem::StampShot>();
    On<&ShotCountSystem::StampHit>();
  }
  void AddCount(ComponentAddedEvent&, ReloadNode& weapon) {
    weapon.Entity->AddComponentIfAbsent<CountdownCount>();
    // Set apart from the call above, so that a count left from before starts afresh too.
    weapon.Entity->GetComponentOf<CountdownCount>().Count = weapon.Settings->Reload;
  }
  void StepCountdown(FireEvent&, CountdownNode& weapon) {
    int& count = weapon.Counter->Count;
    // With a Reload of 3 the count runs 3, 2, 1, 3; with 1 it stays at 1.
    count = count == 1 ? weapon.Settings->Reload : count - 1;
  }
  void CountShot(FireEvent&, CounterNode& weapon) { weapon.Counter->Next(); }
  void StampShot(ShotNumberEvent& shot, CounterNode& weapon) { shot.Number = weapon.Counter->Count; }
  void StampHit(HitNumberEvent& hit, CounterNode& weapon) { hit.Number = weapon.Counter->Count; }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, DeadlineSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, DelayedSignalSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, ShotCountSystem);

}  // namespace game
