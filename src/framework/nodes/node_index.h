#pragma once

#include "framework/entities/entity_set.h"
#include "framework/nodes/node_description.h"

namespace game {

/// For each description, the entities that match it now: of a whole engine, or of one group.
class NodeIndex {
 public:
  void Add(IEntity& entity, const NodeDescription& description);
  void Remove(IEntity& entity, const NodeDescription& description);  // KeyNotFoundError when it was never added
  std::vector<IEntity*> Filter(std::span<IEntity* const> entities, const NodeDescription& description) const;
  const EntitySet& GetMatchingEntities(const NodeDescription& description) const;  // live; EmptyDescriptionException

 private:
  std::vector<std::unique_ptr<EntitySet>> rows;  // by NodeDescription::Index
};

}  // namespace game
