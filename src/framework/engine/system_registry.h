#pragma once

#include "framework/system.h"

namespace game {

/// The systems of an engine: one of each class, registered before the engine starts.
class SystemRegistry {
 public:
  explicit SystemRegistry(Engine& engine) : engine(engine) {}

  EntityLookup& RegisterSystem(std::unique_ptr<EntityLookup> system);  // DuplicateSystemException
  EntityLookup& AddSystem(std::unique_ptr<EntityLookup> system);       // without that check
  /// Node classes that no handler takes are registered at their first use; every living entity is tested once.
  void RegisterNodeType(const NodeDescription& description);
  const std::vector<std::unique_ptr<EntityLookup>>& Systems() const { return systems; }

 private:
  Engine& engine;
  std::vector<std::unique_ptr<EntityLookup>> systems;
  std::set<const ClassInfo*> registeredTypes;
};

}  // namespace game
