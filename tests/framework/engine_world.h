#pragma once

#include "framework/engine/engine.h"

namespace game {

/// A running engine with the systems of a test.
class EngineWorld {
 public:
  template <class... Systems>
  static EngineWorld With() {
    return EngineWorld(std::type_identity<Systems>()...);
  }
  template <class... Systems>
  explicit EngineWorld(std::type_identity<Systems>... systems) {
    (engine->RegisterSystem<Systems>(), ...);
    engine->Start();
  }

  /// Creates an entity with these components.
  template <class... Components>
  IEntity& Make(std::string_view name = "entity") {
    IEntity& entity = (*this)->CreateEntity(name);
    (entity.AddComponentOf<Components>(), ...);
    return entity;
  }
  /// Sends an event and returns it with the results of the handlers.
  template <class E>
  E Send(E event, std::initializer_list<IEntity*> targets) {
    EventBuilder builder(event);
    for (IEntity* target : targets) builder.Attach(target);
    builder.Schedule();
    return event;
  }
  template <class Kind>
  void Dispatch(EcsEvent& event) {
    engine->Root().Dispatch<Kind>(event);
  }

  IEngine* operator->() { return &engine->GetEngine(); }
  Engine& operator*() { return *engine; }

 private:
  std::unique_ptr<Engine> engine = std::make_unique<Engine>(nullptr, std::make_shared<GroupRegistry>());
};

}  // namespace game
