#pragma once

#include "framework/collections/entity_set.h"
#include "framework/nodes/node_description.h"

namespace game {

/// Lists the entities of an engine that currently match each node description.
class NodeIndex {
 public:
  void Add(IEntity& entity, const NodeDescription& description);
  void Remove(IEntity& entity, const NodeDescription& description);
  std::vector<IEntity*> Filter(std::span<IEntity* const> entities, const NodeDescription& description) const;
  // Always up to date; throws EmptyDescriptionException for the plain Node.
  const EntitySet& GetMatchingEntities(const NodeDescription& description) const;

 private:
  EntitySet& RowOf(const NodeDescription& description) const;
  mutable std::vector<std::unique_ptr<EntitySet>> rows;  // by NodeDescription::Index
};

}  // namespace game
