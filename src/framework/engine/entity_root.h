#pragma once

#include "framework/engine/event_builder.h"
#include "framework/handlers/handler.h"

namespace game {

class Engine;
class Entity;
class IEntityRegistry;
class Invocation;

/// Is notified of every event that this program sends, before the handlers run.
struct IEventListener {
  virtual void OnEvent(EcsEvent& event, std::span<IEntity* const> targets) = 0;

 protected:
  ~IEventListener() = default;
};

/// Is notified before and after each processing step of the network client.
struct IEngineObserver {
  virtual void Begin() = 0;
  virtual void End() = 0;

 protected:
  ~IEngineObserver() = default;
};

/// Delivers events. `Send` returns after all handlers have run, also when a handler calls it. An exception in a handler
/// skips the remaining handlers and reaches the sender.
class EntityRoot {
 public:
  using Targets = std::span<IEntity* const>;

  explicit EntityRoot(Engine& engine);
  ~EntityRoot();
  EntityRoot(const EntityRoot&) = delete;

  static EntityRoot& Current();  // of the latest engine; throws if there is none
  static bool Exists();

  void NotifyListenersAndSend(EcsEvent& event, Targets targets);  // called by event builders and the scheduler
  // Without notifying listeners, so the server does not get the event.
  void Send(EcsEvent& event, Targets targets);
  void SendToEntity(EcsEvent& event, IEntity& entity);
  void NotifyListeners(EcsEvent& event, Targets targets);

  /// Runs the handlers of one kind of a frame event: `Dispatch<FrameFirstHandler>(FrameEvent::Instance())`.
  template <class Kind>
  void Dispatch(EcsEvent& event) {
    Dispatch(event, ClassOf<Kind>());
  }
  void Dispatch(EcsEvent& event, const ClassInfo& kind);

  /// Runs the handlers of a component event whose node requires the component.
  template <class FirstKind, class LateKind>
  void RunNodeHandlers(EcsEvent& event, Entity& entity, const ClassInfo& component) {
    RunNodeHandlers(event, ClassOf<FirstKind>(), ClassOf<LateKind>(), entity, component);
  }

  void BeginObservers();
  void EndObservers();

  Engine& GetEngine() const { return engine; }
  IEntityRegistry& Registry() const;
  bool IsSending() const { return depth > 0; }

 private:
  class Phase;
  struct Sending;
  void RunHandlers(const std::vector<Handler*>& handlers, EcsEvent& event, Targets targets);
  void RunNodeHandlers(EcsEvent& event, const ClassInfo& firstKind, const ClassInfo& lateKind, Entity& entity,
                       const ClassInfo& component);

  Engine& engine;
  std::vector<Invocation*> running;  // the calls of all unfinished sends, the innermost send last
  unsigned depth = 0;
};

}  // namespace game
