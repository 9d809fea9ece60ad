#pragma once

#include "framework/engine/engine_listener.h"
#include "framework/engine/event_scheduler.h"
#include "framework/entities/entity_builder.h"
#include "framework/entities/entity_registry.h"
#include "framework/handlers/engine_registry.h"
#include "framework/nodes/node_registry.h"
#include "framework/system.h"

namespace game {

class InvocationCache;
class KindInvocationLists;
class SystemRegistry;

/// Gives installers, services and behaviours access to the engine.
class IEngineService {
 public:
  virtual ~IEngineService() = default;
  virtual IEngine& GetEngine() = 0;  // to create entities and to send events
  virtual EntityLookup& RegisterSystem(
      std::unique_ptr<EntityLookup> system) = 0;  // throws DuplicateSystemException or EngineRunningException
  virtual void AddHandlerProcessor(IHandlerProcessor& processor) = 0;
  virtual EntityBuilder NewEntityBuilder() = 0;
  virtual void AddListener(IEngineObserver& observer) = 0;
  virtual void RemoveObserver(IEngineObserver& observer) = 0;
  virtual void AddComponentListener(IComponentListener& listener) = 0;
  virtual void RemoveComponentListener(IComponentListener& listener) = 0;
  virtual void AddEventListener(IEventListener& listener) = 0;
  virtual void RemoveEventListener(IEventListener& listener) = 0;
  virtual void AddComponentFactory(std::unique_ptr<IComponentFactory> factory) = 0;
  virtual ITemplateRegistry& Templates() = 0;

  template <class System, class... Arguments>
  System& RegisterSystem(Arguments&&... arguments) {
    return static_cast<System&>(
        RegisterSystem(std::unique_ptr<EntityLookup>(new System(std::forward<Arguments>(arguments)...))));
  }
};

/// Gives the frame tickers and the framework itself access to the engine.
class IEngineInternal {
 public:
  virtual ~IEngineInternal() = default;
  virtual bool IsRunning() const = 0;
  virtual void Start() = 0;        // register systems before this call, send events after it
  virtual EntityRoot& Root() = 0;  // throws EngineNotRunningException
  virtual EventScheduler& Scheduler() = 0;
  virtual IEntityRegistry& Registry() = 0;
  virtual IEntity& SharedTarget() = 0;  // target of events that belong to no entity
  virtual EngineRegistry& HandlerCollector() = 0;
  virtual SystemRegistry& Systems() = 0;
};

/// Owns all parts of a running game: registries, indexes, caches, systems, entities.
class Engine final : public IEngineService, public IEngineInternal {
 public:
  Engine(std::shared_ptr<ITemplateRegistry> templates, std::shared_ptr<IGroupRegistry> groups);
  ~Engine() override;  // deletes all remaining entities
  Engine(const Engine&) = delete;

  using IEngineService::RegisterSystem;
  IEngine& GetEngine() override;
  EntityLookup& RegisterSystem(std::unique_ptr<EntityLookup> system) override;
  void AddHandlerProcessor(IHandlerProcessor& processor) override;
  EntityBuilder NewEntityBuilder() override;
  void AddListener(IEngineObserver& observer) override;
  void RemoveObserver(IEngineObserver& observer) override;
  void AddComponentListener(IComponentListener& listener) override;
  void RemoveComponentListener(IComponentListener& listener) override;
  void AddEventListener(IEventListener& listener) override;
  void RemoveEventListener(IEventListener& listener) override;
  void AddComponentFactory(std::unique_ptr<IComponentFactory> factory) override;
  ITemplateRegistry& Templates() override;

  bool IsRunning() const override { return isRunning; }
  void Start() override;
  EntityRoot& Root() override;
  EventScheduler& Scheduler() override;
  IEntityRegistry& Registry() override;
  IEntity& SharedTarget() override;
  EngineRegistry& HandlerCollector() override;
  SystemRegistry& Systems() override;

  void EnsureNotRunning() const;  // throws EngineRunningException
  void EnsureRunning() const;     // throws EngineNotRunningException
  void EndFrame();                // frees components and entities that were removed in this frame

  // Only for the framework itself.
  struct Parts;
  Parts& GetParts() { return *parts; }

 private:
  std::unique_ptr<Parts> parts;
  bool isRunning = false;
  // Expires with the engine, so that the listener of Frame::Ended does not use a destroyed engine.
  std::shared_ptr<bool> isThere = std::make_shared<bool>(true);
};

}  // namespace game
