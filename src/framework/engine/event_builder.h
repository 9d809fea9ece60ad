#pragma once

#include "framework/event.h"
#include "framework/group.h"

namespace game {

class IScheduledTask;

/// Refers to a delayed or periodic event, which can be cancelled: `scheduled.Task().Cancel()`.
class ScheduledEvent {
 public:
  ScheduledEvent() = default;
  explicit ScheduledEvent(std::shared_ptr<IScheduledTask> task) : task(std::move(task)) {}
  explicit operator bool() const { return task != nullptr; }
  IScheduledTask& Task() const;  // throws if no event was scheduled

 private:
  std::shared_ptr<IScheduledTask> task;
};

/// Holds an event and its targets. Lives on the sender's stack.
class EventBuilder {
 public:
  explicit EventBuilder(EcsEvent& event) : event(&event) {}

  EventBuilder& Attach(IEntity& target) {
    if (count < few.size()) {
      few[count++] = &target;
    } else {
      AttachMore(target);
    }
    return *this;
  }
  EventBuilder& Attach(IEntity* target);  // throws NullEventTargetException for null
  EventBuilder& Attach(const std::shared_ptr<IEntity>& target) { return Attach(target.get()); }
  EventBuilder& AttachNode(const Node& node) { return Attach(node.Entity); }
  template <class List>
  EventBuilder& AttachNodes(const List& nodes) {
    for (auto& node : nodes) AttachNode(node);
    return *this;
  }
  template <class List>
  EventBuilder& AttachAll(const List& targets) {  // entities, pointers or shared pointers
    for (auto& target : targets) Attach(target);
    return *this;
  }

  void Schedule();  // returns after all handlers have run

 protected:
  std::span<IEntity* const> Targets() const {
    return many.empty() ? std::span<IEntity* const>(few.data(), count) : std::span<IEntity* const>(many);
  }

 private:
  void AttachMore(IEntity& target);

  EcsEvent* event;
  std::size_t count = 0;
  std::array<IEntity*, 4> few;
  std::vector<IEntity*> many;
};

/// Owns its event, so that the event can also be sent later or repeatedly.
class KeptEventBuilder : public EventBuilder {
 public:
  // Throws NullReferenceError for a null event.
  KeptEventBuilder(std::shared_ptr<EcsEvent> event, class EventScheduler* scheduler);

  template <class Target>
  KeptEventBuilder& Attach(Target&& target) {
    return EventBuilder::Attach(target), *this;
  }
  KeptEventBuilder& AttachNode(const Node& node) { return EventBuilder::AttachNode(node), *this; }
  template <class List>
  KeptEventBuilder& AttachNodes(const List& nodes) {
    return EventBuilder::AttachNodes(nodes), *this;
  }
  template <class List>
  KeptEventBuilder& AttachAll(const List& targets) {
    return EventBuilder::AttachAll(targets), *this;
  }

  ScheduledEvent ScheduleDelayed(float seconds);
  ScheduledEvent SchedulePeriodic(float seconds);  // must be above 0
  const std::shared_ptr<EcsEvent>& Event() const { return owned; }

 private:
  std::shared_ptr<EcsEvent> owned;
  EventScheduler* scheduler;
};

/// Holds one shared instance of each event class without fields.
class StatelessEvents {
 public:
  template <class E>
  static constexpr bool HasNoState = sizeof(E) == sizeof(EcsEvent);
  template <class E>
  static std::shared_ptr<E> Instance() {
    if constexpr (HasNoState<E>) {
      static const std::shared_ptr<E> shared(new E);
      return shared;
    } else {
      return std::shared_ptr<E>(new E);
    }
  }
};

}  // namespace game
