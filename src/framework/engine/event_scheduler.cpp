/*
 * Sends events later or repeatedly. The builder's schedule methods create a task that shares
 * ownership of the event and its targets, and add it to one of two `ScheduledTasks` lists.
 * `EventScheduler::Tick` lets each list run the tasks that are due, which send through
 * `EventScheduler::Send`. Cancelling only marks a task and notes its number; a tick removes it.
 */
#include "framework/engine/event_scheduler.h"

#include "framework/engine/engine.h"
#include "framework/engine/entity.h"

namespace game {
namespace {

EcsEvent& Required(const std::shared_ptr<EcsEvent>& event) {
  if (!event) ThrowNullReference("event");
  return *event;
}

/// Stops sending to entities that were deleted. The server can reuse a deleted entity, which must not get old events.
template <class T>
class TaskForOneLife final : public T, public IEntityListener {
 public:
  template <class... Arguments>
  explicit TaskForOneLife(Arguments&&... arguments) : T(std::forward<Arguments>(arguments)...) {
    for (const auto& target : this->Targets.Values()) {
      if (!target->IsAlive()) this->Targets.Remove(target);
    }
    EachEntity([this](Entity& entity) { entity.AddListener(*this); });
  }
  ~TaskForOneLife() override {
    EachEntity([this](Entity& entity) { entity.RemoveListener(*this); });
  }
  void OnNodeAdded(IEntity&, const NodeDescription&) override {}
  void OnNodeRemoved(IEntity&, const NodeDescription&) override {}
  void OnEntityDeleted(IEntity& entity) override {
    former.push_back(entity.Share());
    this->Targets.Remove(former.back());
  }

 private:
  template <class Action>
  void EachEntity(Action action) {
    for (const auto& target : this->Targets) {
      if (auto* entity = dynamic_cast<Entity*>(target.get())) action(*entity);  // other targets are never deleted
    }
  }
  std::vector<std::shared_ptr<IEntity>> former;  // kept alive, because nothing else may own them during their deletion
};

}  // namespace

IScheduledTask& ScheduledEvent::Task() const {
  if (!task) ThrowNullReference("scheduled event");
  return *task;
}

KeptEventBuilder::KeptEventBuilder(std::shared_ptr<EcsEvent> event, EventScheduler* scheduler)
    : EventBuilder(Required(event)), owned(std::move(event)), scheduler(scheduler) {}

ScheduledEvent KeptEventBuilder::ScheduleDelayed(float seconds) {
  if (!scheduler) ThrowNullReference("event scheduler");
  return ScheduledEvent(scheduler->ScheduleDelayed(owned, Targets(), seconds));
}

ScheduledEvent KeptEventBuilder::SchedulePeriodic(float seconds) {
  if (!scheduler) ThrowNullReference("event scheduler");
  return ScheduledEvent(scheduler->SchedulePeriodic(owned, Targets(), seconds));
}

ScheduledTasks::Task::Task(std::shared_ptr<EcsEvent> event, std::span<IEntity* const> targets)
    : Event(std::move(event)) {
  if (!Event) ThrowNullReference("event");
  for (IEntity* target : targets) Targets.Add(target->Share());
}

void ScheduledTasks::Task::MarkCancelled() {
  if (std::exchange(Cancelled, true)) return;
  // The weak link lets a task outlive its list; cancelling it then only sets the flag.
  if (auto list = cancelledTasks.lock()) list->push_back(number);
}

bool DelayedEventTask::Cancel() {
  MarkCancelled();
  return Fired;
}

bool DelayedEventTask::Update(EventScheduler& scheduler, double) {
  scheduler.Send(*this);
  return Fired = true;
}

bool PeriodicEventTask::Cancel() {
  if (Cancelled) return false;
  MarkCancelled();
  return true;
}

bool PeriodicEventTask::Update(EventScheduler& scheduler, double now) {
  while (now >= NextDueTime) {  // a long frame can contain several periods
    // With a period of 1, a next due time of 5 and `now` at 7.5, this sends for 5, 6 and 7 and
    // leaves 8. The loop relies on the period being above 0.
    NextDueTime += Period;
    scheduler.Send(*this);
  }
  return false;
}

void ScheduledTasks::Add(std::shared_ptr<Task> task) {
  task->number = ++lastNumber;
  task->cancelledTasks = cancelled;
  dueTimes.emplace(task->Due(), lastNumber);
  tasks.emplace(lastNumber, std::move(task));
}

void ScheduledTasks::Unlink(std::uint64_t number) {
  auto found = tasks.find(number);
  if (found == tasks.end()) return;
  // This finds the entry only if `Due()` still has the value it was added with. A periodic task
  // changes it in `Update`, while it has no entry here.
  dueTimes.erase({found->second->Due(), number});
  tasks.erase(found);
}

// Turns the order of due times into the order of creation. If task 3 is due at 1.0 and task 2 at
// 1.5, a tick at 2.0 runs task 2 first.
void ScheduledTasks::CollectDue(double now, std::set<std::uint64_t>& due) {
  while (!dueTimes.empty() && dueTimes.begin()->first <= now)
    due.insert(dueTimes.extract(dueTimes.begin()).value().second);
}

void ScheduledTasks::Tick(EventScheduler& scheduler, double now) {
  const std::uint64_t lastListed = tasks.empty() ? 0 : tasks.rbegin()->first;  // including cancelled tasks
  for (std::uint64_t number : std::exchange(*cancelled, {})) Unlink(number);

  const std::uint64_t lastBefore = lastNumber;
  std::uint64_t lastReached = lastBefore;
  std::set<std::uint64_t> due;
  CollectDue(now, due);
  std::vector<std::uint64_t> passed;  // tasks that were cancelled in this tick, before their turn
  while (!due.empty()) {
    std::uint64_t number = *due.begin();
    due.erase(due.begin());
    auto found = tasks.find(number);
    if (found == tasks.end()) continue;  // a nested tick has removed the task
    // This copy keeps the task alive if a nested tick erases it during `Update`.
    std::shared_ptr<Task> task = found->second;
    // An event that a handler schedules without delay is sent in this tick, unless the handler's own task is the last
    // one. Tasks that were created in this tick do not extend it: two tasks that schedule each other would never end.
    bool isLast = number == std::max(lastListed, tasks.rbegin()->first);
    if (task->Cancelled || task->Update(scheduler, now)) {
      tasks.erase(number);
    } else {
      dueTimes.emplace(task->Due(), number);
    }
    // Say tasks 1 and 2 exist. If 1 schedules task 3 without delay, 3 is collected here and runs
    // in this tick. If 3 then schedules 4, nothing is collected, since 3 is above `lastBefore`
    // (2), and 4 waits for the next tick.
    if (!isLast && number <= lastBefore) {
      CollectDue(now, due);
      lastReached = lastNumber;
    }
    // If task 2 cancels 1 and 3, then 3 is unlinked after the loop at the latest, and 1 at the
    // start of the next tick. Until then they still count when the last task is determined.
    std::erase_if(*cancelled, [&](std::uint64_t other) {
      const bool isAhead = other > number && other <= lastReached;
      if (isAhead) passed.push_back(other);
      return isAhead;
    });
  }
  for (std::uint64_t number : passed) Unlink(number);
}

std::shared_ptr<DelayedEventTask> EventScheduler::ScheduleDelayed(std::shared_ptr<EcsEvent> event,
                                                                  std::span<IEntity* const> targets, float delay) {
  // NaN would break the ordering of `dueTimes`. A negative delay is accepted.
  if (std::isnan(delay)) throw ArgumentError("the delay of an event is not a number");
  auto task = std::make_shared<TaskForOneLife<DelayedEventTask>>(std::move(event), targets, Time::Now() + delay);
  delayedTasks.Add(task);
  return task;
}

std::shared_ptr<PeriodicEventTask> EventScheduler::SchedulePeriodic(std::shared_ptr<EcsEvent> event,
                                                                    std::span<IEntity* const> targets, float period) {
  // The negated form also rejects NaN, which `period <= 0` would let through.
  if (!(period > 0)) throw ArgumentError("the period of an event must be above 0, not " + ToText(period));
  auto task =
      std::make_shared<TaskForOneLife<PeriodicEventTask>>(std::move(event), targets, period, Time::Now() + period);
  periodicTasks.Add(task);
  return task;
}

void EventScheduler::Tick(double now) {
  periodicTasks.Tick(*this, now);
  delayedTasks.Tick(*this, now);
  // The first failure surfaces only after both lists have run, so a throwing handler does not stop
  // the other tasks. The exchange clears it for the next tick.
  if (failure) std::rethrow_exception(std::exchange(failure, nullptr));
}

void EventScheduler::Send(const ScheduledTasks::Task& task) {
  // Handlers can delete a target, which removes it from `task.Targets` during the send, so the
  // send needs its own list.
  std::vector<IEntity*> targets;
  for (const auto& target : task.Targets) targets.push_back(target.get());
  try {
    engine.Root().NotifyListenersAndSend(*task.Event, targets);
  } catch (...) {
    if (failure) {
      Debug::LogException(std::current_exception());
    } else {
      failure = std::current_exception();
    }
  }
}

}  // namespace game
