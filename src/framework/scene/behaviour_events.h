#pragma once

#include "framework/engine/event_dispatch.h"
#include "framework/scene/entity_behaviour.h"

namespace game {

/// Base of behaviours that send events for an entity without being one of its components.
class EntityBoundBehaviour : public Behaviour {
 public:
  FIELDS(Behaviour)
  std::shared_ptr<IEntity> Entity;

  void Bind(IEntity& entity);  // stores the entity and enables the behaviour

  template <class E>
  void ScheduleOnEntity() {
    Send(E());
  }
  template <class E>
  void ScheduleOnEntityIfEnabled() {
    if (Enabled()) Send(E());
  }
  template <class E>
  void RaiseEvent() {
    ScheduleOnEntity<E>();
  }

 private:
  void Send(EcsEvent&& event);
};

/// Sends events to a fixed target and to the entity of a game object.
class SceneEventSender {
 public:
  explicit SceneEventSender(std::shared_ptr<IEntity> target) : target(std::move(target)) {}
  template <class E>
  void Bind(const Ref<Component>& component) {
    object = component->GetGameObject();
    Send<E>();
  }
  template <class E>
  void Send() {  // does nothing if the object has no entity behaviour
    auto holder = object ? object->GetComponent<EntityBehaviour>() : Ref<EntityBehaviour>();
    if (!holder) return;
    E event;
    EventBuilder(event).Attach(target).Attach(holder->Entity).Schedule();
  }

 private:
  std::shared_ptr<IEntity> target;
  Ref<GameObject> object;
};

/// Sends events to two entities at once.
struct PairEventSender {
  std::shared_ptr<IEntity> First, Second;
  template <class E>
  void Send() const {
    E event;
    EventBuilder(event).Attach(First).Attach(Second).Schedule();
  }
};

}  // namespace game
