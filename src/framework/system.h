#pragma once

// All that a system needs.

#include "framework/engine/iengine.h"
#include "framework/handlers/handler_method.h"
#include "framework/injected.h"
#include "framework/install.h"
#include "framework/needs/log.h"

namespace game {

/// An object whose handlers the framework calls when events arrive. Its constructor lists them:
/// `On<&HornSystem::Sound>();` for the first phase, `OnLate<...>()` for the phase after it.
class EcsSystem : public IEngine {
 public:
  EcsSystem();
  ~EcsSystem() override;

  virtual void BindToEngine(ITemplateRegistry* templates, EventScheduler& scheduler);  // once, at registration
  const std::vector<HandlerMethod>& Methods() const { return methods; }

 protected:
  template <auto Method>
  HandlerMethod& On(HandlerOptions options = {}) {  // On<&X::Second>().After<&Y::First>() where it relies on that
    return PublishHandler<Method>(*this, Method, false, options);
  }
  template <auto Method>
  HandlerMethod& OnLate(HandlerOptions options = {}) {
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
  static IEntity& GetEntityById(EntityId id);  // KeyNotFoundError; ask HasEntity first where none is expected
  static bool HasEntity(EntityId id);

  ILog* Logger = nullptr;
};

}  // namespace game
