#pragma once

#include "framework/engine/argument_resolver.h"
#include "framework/engine/engine.h"
#include "framework/engine/event_sender.h"
#include "framework/engine/framework_factory.h"
#include "framework/engine/invocation_cache.h"
#include "framework/engine/kind_invocation_lists.h"
#include "framework/engine/system_registry.h"
#include "framework/engine/system_target.h"
#include "framework/nodes/node_index.h"

namespace game {

/// Holds the parts of an engine that the framework shares.
struct Engine::Parts {
  Parts(Engine& engine, std::shared_ptr<ITemplateRegistry> templates, std::shared_ptr<IGroupRegistry> groups);
  ~Parts();

  std::shared_ptr<ITemplateRegistry> Templates;
  std::shared_ptr<IGroupRegistry> Groups;

  FrameworkFactory Factory;
  NodeRegistry NodeDescriptions;
  NodeIndex Nodes;
  EngineRegistry Handlers;
  KindInvocationLists Kinds;
  InvocationCache Cache;
  ArgumentResolver Resolver;
  EventSender Sender;

  std::vector<std::unique_ptr<IComponentFactory>> ComponentFactories;
  std::vector<IEngineObserver*> Observers;
  std::vector<IComponentListener*> ComponentListeners;
  std::vector<IEventListener*> EventListeners;

  EventScheduler Scheduler;
  EntityRegistry Registry;
  EntityRoot Root;
  EcsSystem Facade;
  SystemRegistry Systems;
  std::shared_ptr<SystemTarget> SharedTarget;
  std::vector<Entity*> Entities;  // all existing entities, registered or not
};

}  // namespace game
