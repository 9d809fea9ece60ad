#pragma once

// Everything that a system needs to include.

#include "framework/engine/iengine.h"
#include "framework/handlers/handler_method.h"
#include "framework/injected.h"
#include "framework/install.h"
#include "framework/needs/log.h"

namespace game {

/// Base of all objects with event handlers. The constructor lists the handlers: `On<&HornSystem::Sound>();` for the
/// first phase, `OnLate<...>()` for the late phase.
class EcsSystem : public IEngine {
 public:
  EcsSystem();
  ~EcsSystem() override;

  virtual void BindToEngine(ITemplateRegistry* templates, EventScheduler& scheduler);  // called once, at registration
  const std::vector<HandlerMethod>& Methods() const { return methods; }

 protected:
  template <auto Method>
  decltype(auto) On(HandlerOptions options = {}) {  // `On<&X::Second>().After<&Y::First>()` runs Second after First
    return PublishHandler<Method>(*this, Method, false, options);
  }
  template <auto Method>
  decltype(auto) OnLate(HandlerOptions options = {}) {
    return PublishHandler<Method>(*this, Method, true, options);
  }

 private:
  friend HandlerMethod& AddMethod(EcsSystem&, HandlerMethod&&, std::initializer_list<HandlerArgument>);
  std::vector<HandlerMethod> methods;
};

/// Base of every registered system.
class EntityLookup : public EcsSystem {
 public:
  void BindToEngine(ITemplateRegistry* templates, EventScheduler& scheduler) override;
  static IEntity& GetEntityById(EntityId id);  // throws KeyNotFoundError for an unknown id; see HasEntity
  static bool HasEntity(EntityId id);

  ILog* Logger = nullptr;
};

}  // namespace game
