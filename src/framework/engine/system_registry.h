#pragma once

#include "framework/system.h"

namespace game {

/// Owns the systems of an engine. There is one system of each class, registered before the engine starts.
class SystemRegistry {
 public:
  explicit SystemRegistry(Engine& engine) : engine(engine) {}

  EntityLookup& RegisterSystem(std::unique_ptr<EntityLookup> system);  // throws DuplicateSystemException
  EntityLookup& AddSystem(std::unique_ptr<EntityLookup> system);       // allows several systems of one class
  /// Registers a node class that no handler uses, at its first use. Every existing entity is checked once.
  void RegisterNodeType(const NodeDescription& description);
  const std::vector<std::unique_ptr<EntityLookup>>& Systems() const { return systems; }

 private:
  Engine& engine;
  std::vector<std::unique_ptr<EntityLookup>> systems;
  std::set<const ClassInfo*> registeredTypes;
};

}  // namespace game
