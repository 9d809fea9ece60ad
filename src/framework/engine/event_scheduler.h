#pragma once

#include <set>

#include "framework/engine/event_builder.h"

namespace game {

class EventScheduler;
class IEngineInternal;

class IScheduledTask {
 public:
  virtual ~IScheduledTask() = default;
  virtual bool Cancel() = 0;
};

/// Holds the delayed tasks or the periodic tasks of a scheduler.
class ScheduledTasks {
 public:
  class Task : public IScheduledTask {
   public:
    Task(std::shared_ptr<EcsEvent> event, std::span<IEntity* const> targets);

    const std::shared_ptr<EcsEvent> Event;
    OrderedSet<std::shared_ptr<IEntity>> Targets;
    bool Cancelled = false;

   protected:
    void MarkCancelled();

   private:
    friend class ScheduledTasks;
    virtual double Due() const = 0;
    virtual bool Update(EventScheduler& scheduler, double now) = 0;  // true if the task has ended

    std::uint64_t number = 0;
    std::weak_ptr<std::vector<std::uint64_t>> cancelledTasks;
  };

  void Add(std::shared_ptr<Task> task);
  void Tick(EventScheduler& scheduler, double now);  // runs the tasks that are due, in the order of scheduling

 private:
  void CollectDue(double now, std::set<std::uint64_t>& due);
  void Unlink(std::uint64_t number);

  std::map<std::uint64_t, std::shared_ptr<Task>> tasks;  // by number
  std::set<std::pair<double, std::uint64_t>> dueTimes;
  std::uint64_t lastNumber = 0;
  std::shared_ptr<std::vector<std::uint64_t>> cancelled = std::make_shared<std::vector<std::uint64_t>>();
};

/// Sends an event once, after a delay. Cancel returns true if the event was already sent.
class DelayedEventTask : public ScheduledTasks::Task {
 public:
  DelayedEventTask(std::shared_ptr<EcsEvent> event, std::span<IEntity* const> targets, double dueTime)
      : Task(std::move(event), targets), DueTime(dueTime) {}
  bool Cancel() override;

  const double DueTime;
  bool Fired = false;

 private:
  double Due() const override { return DueTime; }
  bool Update(EventScheduler& scheduler, double now) override;
};

/// Sends an event repeatedly. Cancel returns true if the task was still running.
class PeriodicEventTask : public ScheduledTasks::Task {
 public:
  PeriodicEventTask(std::shared_ptr<EcsEvent> event, std::span<IEntity* const> targets, float period, double firstTime)
      : Task(std::move(event), targets), Period(period), NextDueTime(firstTime) {}
  bool Cancel() override;

  const float Period;
  double NextDueTime;

 private:
  double Due() const override { return NextDueTime; }
  bool Update(EventScheduler& scheduler, double now) override;
};

/// Sends delayed and periodic events. The frame ticker calls Tick once per frame, after the frame's own events.
class EventScheduler {
 public:
  explicit EventScheduler(IEngineInternal& engine) : engine(engine) {}

  std::shared_ptr<DelayedEventTask> ScheduleDelayed(std::shared_ptr<EcsEvent> event, std::span<IEntity* const> targets,
                                                    float delay);
  std::shared_ptr<PeriodicEventTask> SchedulePeriodic(std::shared_ptr<EcsEvent> event,
                                                      std::span<IEntity* const> targets, float period);

  /// Sends the events that are due: first the periodic, then the delayed ones. If a handler throws, the other events
  /// are still sent, and the first exception is rethrown at the end.
  void Tick(double now);

 private:
  friend DelayedEventTask;
  friend PeriodicEventTask;
  void Send(const ScheduledTasks::Task& task);

  IEngineInternal& engine;
  ScheduledTasks periodicTasks, delayedTasks;
  std::exception_ptr failure;
};

}  // namespace game
