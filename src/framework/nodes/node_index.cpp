#include "framework/nodes/node_index.h"

#include "framework/entities/entity_internal.h"
#include "framework/exceptions.h"

namespace game {

void NodeIndex::Add(IEntity& entity, const NodeDescription& description) {
  if (rows.size() <= description.Index) rows.resize(description.Index + 1);
  if (!rows[description.Index]) rows[description.Index] = std::make_unique<EntitySet>();
  rows[description.Index]->Add(entity);
}

void NodeIndex::Remove(IEntity& entity, const NodeDescription& description) {
  if (rows.size() <= description.Index || !rows[description.Index]) {
    throw KeyNotFoundError("no entity was added for the description " + description.ToText());
  }
  rows[description.Index]->Remove(entity);
}

const EntitySet& NodeIndex::GetMatchingEntities(const NodeDescription& description) const {
  static const EntitySet none;
  if (description.IsEmpty) throw EmptyDescriptionException();
  return rows.size() > description.Index && rows[description.Index] ? *rows[description.Index] : none;
}

std::vector<IEntity*> NodeIndex::Filter(std::span<IEntity* const> entities, const NodeDescription& description) const {
  const EntitySet* members = description.IsEmpty ? nullptr : &GetMatchingEntities(description);
  std::vector<IEntity*> result;
  for (IEntity* entity : entities) {
    if (members ? members->Contains(*entity) : entity->IsAlive()) result.push_back(entity);
  }
  return result;
}

}  // namespace game
