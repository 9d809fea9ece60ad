#pragma once

#include <list>

#include "framework/engine/event_builder.h"

namespace game {

class IScheduledTask {
 public:
  virtual ~IScheduledTask() = default;
  virtual bool Cancel() = 0;
};

/// An event that is sent once. Cancel answers whether it had been sent already.
class DelayedEventTask : public IScheduledTask {
 public:
  DelayedEventTask(std::shared_ptr<EcsEvent> event, std::span<IEntity* const> targets, double dueTime);
  bool Cancel() override;
  bool Update(double now);  // true once it was sent

  std::shared_ptr<EcsEvent> Event;
  OrderedSet<std::shared_ptr<IEntity>> Targets;
  bool Cancelled = false, Fired = false;
  double DueTime;
};

/// An event that is sent again and again. Cancel answers whether it was still running.
class PeriodicEventTask : public IScheduledTask {
 public:
  PeriodicEventTask(std::shared_ptr<EcsEvent> event, std::span<IEntity* const> targets, float period, double firstTime);
  bool Cancel() override;
  void Update(double now);

  std::shared_ptr<EcsEvent> Event;
  OrderedSet<std::shared_ptr<IEntity>> Targets;
  float Period;
  double NextDueTime;
  bool Cancelled = false;
};

/// Events that wait. The frame ticker calls Tick once per frame, after the frame's own events.
class EventScheduler {
 public:
  std::shared_ptr<DelayedEventTask> ScheduleDelayed(std::shared_ptr<EcsEvent> event, std::span<IEntity* const> targets,
                                                    float delay);
  std::shared_ptr<PeriodicEventTask> SchedulePeriodic(std::shared_ptr<EcsEvent> event,
                                                      std::span<IEntity* const> targets, float period);
  void Tick(double now);  // Time::Now() of the frame

 private:
  std::list<std::shared_ptr<PeriodicEventTask>> periodicTasks;
  std::list<std::shared_ptr<DelayedEventTask>> delayedTasks;
};

}  // namespace game
