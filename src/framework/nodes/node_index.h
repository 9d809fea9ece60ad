#pragma once

#include "framework/entities/entity_set.h"
#include "framework/nodes/node_description.h"

namespace game {

/// For each description, the entities of an engine that match it now.
class NodeIndex {
 public:
  void Add(IEntity& entity, const NodeDescription& description);
  void Remove(IEntity& entity, const NodeDescription& description);
  std::vector<IEntity*> Filter(std::span<IEntity* const> entities, const NodeDescription& description) const;
  const EntitySet& GetMatchingEntities(const NodeDescription& description) const;  // live; EmptyDescriptionException

 private:
  EntitySet& RowOf(const NodeDescription& description) const;
  mutable std::vector<std::unique_ptr<EntitySet>> rows;  // by NodeDescription::Index
};

}  // namespace game
