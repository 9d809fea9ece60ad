/*
 * Keeps one entity set for each description, at the position of its index. Add and Remove change
 * the rows, and the queries read them; a row is created when first asked for, even by a query.
 */
#include "framework/nodes/node_index.h"

#include "framework/entities/entity_internal.h"
#include "framework/exceptions.h"

namespace game {

EntitySet& NodeIndex::RowOf(const NodeDescription& description) const {
  if (rows.size() <= description.Index) rows.resize(description.Index + 1);
  auto& row = rows[description.Index];
  // Rows are held by pointer, so references handed out earlier survive a resize.
  if (!row) row = std::make_unique<EntitySet>();
  return *row;
}

void NodeIndex::Add(IEntity& entity, const NodeDescription& description) { RowOf(description).Add(entity); }
void NodeIndex::Remove(IEntity& entity, const NodeDescription& description) { RowOf(description).Remove(entity); }

const EntitySet& NodeIndex::GetMatchingEntities(const NodeDescription& description) const {
  if (description.IsEmpty) throw EmptyDescriptionException();
  return RowOf(description);
}

std::vector<IEntity*> NodeIndex::Filter(std::span<IEntity* const> entities, const NodeDescription& description) const {
  const EntitySet* members = description.IsEmpty ? nullptr : &GetMatchingEntities(description);
  std::vector<IEntity*> result;
  for (IEntity* entity : entities) {
    // The empty description has no row, so every living entity passes. The result keeps the order
    // of the input.
    if (members ? members->Contains(*entity) : entity->IsAlive()) result.push_back(entity);
  }
  return result;
}

}  // namespace game
