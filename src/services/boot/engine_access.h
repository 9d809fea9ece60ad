#pragma once

#include "framework/engine/engine.h"
#include "framework/injected.h"

namespace game {

/// Gives code outside of systems access to the engine. Each call uses the current engine, and throws if there is none.
class EngineAccess : public Behaviour {
 public:
  static IEngine& Engine() { return EngineService->GetEngine(); }  // for functions that are not listed below

  static void SendEvent(EcsEvent& event, IEntity& target) { Engine().ScheduleEvent(event, target); }
  static void SendEvent(EcsEvent&& event, IEntity& target) { Engine().ScheduleEvent(event, target); }
  static EventBuilder NewEvent(EcsEvent& event) { return Engine().NewEvent(event); }
  static KeptEventBuilder NewEvent(std::shared_ptr<EcsEvent> event) { return Engine().NewEvent(std::move(event)); }
  template <class E>
  static KeptEventBuilder NewEventOfType() {
    return Engine().NewEventOfType<E>();
  }

  template <class E>
  static void CallEngineGenericWithArg(IEntity& target) {
    Engine().ScheduleEventOfType<E>(target);
  }
  template <class Template>
  static IEntity& CallEngineGenericWithArg(std::string_view configPath) {
    return Engine().CreateEntityWithTemplateType<Template>(configPath);
  }
  template <class N>
  static Nodes<N> CallEngineGenericWithTwoArgs(IEntity& entity, const ClassInfo& group) {
    return Engine().GroupNodesChecked<N>(entity, group);
  }

  static IEntity& CreateEntity(std::string_view name) { return Engine().CreateEntity(name); }
  static IEntity& CreateEntityFromTemplateType(const ClassInfo& type, std::string_view configPath) {
    return Engine().CreateEntityFromTemplateType(type, configPath);
  }
  static IEntity& CreateEntityFromTemplateId(std::int64_t templateId, std::string_view configPath) {
    return Engine().CreateEntityFromTemplateId(templateId, configPath);
  }
  static void DeleteEntity(IEntity& entity) { Engine().DeleteEntity(entity); }

  template <class E>
  static void SendEventToBoundEntity(const std::shared_ptr<IEntity>& entity) {  // does nothing if `entity` is null
    if (entity) CallEngineGenericWithArg<E>(*entity);
  }
  template <class E>
  static void SendEventToOwnEntity(const std::shared_ptr<IEntity>& entity) {
    CallEngineGenericWithArg<E>(Existing(entity));
  }
  /// Example: `EngineAccess::SendValueEvent<&PriceEvent::Value>(3, entity);`
  template <auto Field, class T>
  static void SendValueEvent(T&& value, const std::shared_ptr<IEntity>& entity) {
    Send(Field, std::forward<T>(value), Existing(entity));
  }

  static inline Injected<IEngineService> EngineService;
  FIELDS(Behaviour)

 private:
  static IEntity& Existing(const std::shared_ptr<IEntity>& entity) {
    if (!entity) ThrowNullReference("entity");
    return *entity;
  }
  template <class E, class Value, class T>
  static void Send(Value E::* field, T&& value, IEntity& entity) {
    E event;
    event.*field = std::forward<T>(value);
    SendEvent(event, entity);
  }
};

}  // namespace game
