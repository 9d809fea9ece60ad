/*
 * Runs two kinds of timers on entities, both started by adding a component. The deadline system
 * checks the remaining time once a second through an event that it sends to itself, and stops
 * after reporting. The delayed signal system schedules a single event and keeps its handle, so
 * that removing the component can cancel it. A marker component shows that the signal is still
 * pending.
 */
#include "extras/battle/world/timed_signals.h"

#include "framework/engine/event_scheduler.h"
#include "framework/system.h"
#include "services/math/mend_number.h"

namespace game {

REGISTER(DeadlineComponent);
REGISTER(DelayedSignalComponent);
REGISTER(SignalPendingMarker);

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
  void Recheck(DeadlineRecheckEvent&, WatchedNode& node) { Check(node, node.Remaining() <= 1); }

 private:
  // With 3.5 seconds left at the start, rechecks follow at 2.5, 1.5 and 0.5 seconds, and the last
  // one reports the deadline. A deadline in the past is reported at once.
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
    // Must come before the scheduling below, which uses the mended delay.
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
    // Complete has already removed the marker, and no event is left to cancel.
    if (node.Signal->Done) return;
    node.Signal->Pending.Task().Cancel();
    node.Entity->RemoveComponentIfPresent<SignalPendingMarker>();
  }
};

}  // namespace

INSTALL("BattleInstaller.RegisterCoreSystems", 500, DeadlineSystem);
INSTALL("BattleInstaller.RegisterCoreSystems", 500, DelayedSignalSystem);

}  // namespace game
