#pragma once

#include "framework/entities/entity_internal.h"
#include "framework/handlers/engine_registry.h"
#include "framework/handlers/invocation.h"

namespace game {

class FrameworkFactory;

/// The calls for one kind of frame event, one for each handler and entity. They are in the order in which the entities
/// started to match.
class KindInvocationList {
 public:
  void Add(Invocation& invocation);
  void Remove(Invocation& invocation);
  std::span<Invocation* const> Invocations() const { return places; }  // contains null where an invocation was removed

 private:
  std::vector<Invocation*> places;
  std::size_t holes = 0;
};

/// Updates the lists when nodes change, so that frame events need no search.
class KindInvocationLists {
 public:
  KindInvocationLists(EngineRegistry& registry, FrameworkFactory& factory) : registry(registry), factory(factory) {}
  ~KindInvocationLists();

  void RegisterKind(const ClassInfo& kind);
  KindInvocationList& GetList(const ClassInfo& kind);  // throws KeyNotFoundError

  // Adds entities that were created before all systems were registered.
  void Start(std::span<IEntityInternal* const> entities);
  void OnNodeAdded(IEntityInternal& entity, const NodeDescription& description);
  void OnNodeRemoved(IEntityInternal& entity, const NodeDescription& description);

 private:
  EngineRegistry& registry;
  FrameworkFactory& factory;
  OrderedMap<const ClassInfo*, std::unique_ptr<KindInvocationList>> lists;
};

}  // namespace game
