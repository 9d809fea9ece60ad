#pragma once

#include "framework/entities/entity_internal.h"
#include "framework/handlers/engine_registry.h"
#include "framework/handlers/invocation.h"

namespace game {

class FrameworkFactory;

/// The calls of the handlers of one frame-event kind: one for each handler and entity, in the order in which the
/// entities came to match.
class KindInvocationList {
 public:
  void Add(Invocation& invocation);
  void Remove(Invocation& invocation);
  std::span<Invocation* const> Invocations() const { return places; }  // none where one was removed

 private:
  std::vector<Invocation*> places;
  std::size_t holes = 0;
};

/// Keeps those lists current, so that a frame event looks nothing up.
class KindInvocationLists {
 public:
  KindInvocationLists(EngineRegistry& registry, FrameworkFactory& factory) : registry(registry), factory(factory) {}
  ~KindInvocationLists();

  void RegisterKind(const ClassInfo& kind);
  KindInvocationList& GetList(const ClassInfo& kind);  // KeyNotFoundError

  void Start(std::span<IEntityInternal* const> entities);  // they were made while systems were still registered
  void OnNodeAdded(IEntityInternal& entity, const NodeDescription& description);
  void OnNodeRemoved(IEntityInternal& entity, const NodeDescription& description);

 private:
  EngineRegistry& registry;
  FrameworkFactory& factory;
  OrderedMap<const ClassInfo*, std::unique_ptr<KindInvocationList>> lists;
};

}  // namespace game
