/*
 * Registers each description once and files it under the component types it names, so that a
 * change of one component leads straight to the descriptions it can affect. Lookups use the
 * component's bit as the row number.
 */
#include "framework/nodes/node_registry.h"

#include "framework/entities/type_ids.h"
#include "framework/exceptions.h"
#include "framework/handlers/handler_shuffle.h"

namespace game {
namespace {

const INodeRegistry::Descriptions& RowOf(const std::vector<INodeRegistry::Descriptions>& rows, const ClassInfo& type) {
  static const INodeRegistry::Descriptions none;
  unsigned bit = ComponentTypeIndex::IndexOf(type);
  // A type that no registered description names may have no row, and gets the shared empty list.
  return bit < rows.size() ? rows[bit] : none;
}

void AddTo(std::vector<INodeRegistry::Descriptions>& rows, const ClassInfo& type, const NodeDescription& description) {
  unsigned bit = ComponentTypeIndex::IndexOf(type);
  if (rows.size() <= bit) rows.resize(bit + 1);
  INodeRegistry::Descriptions& row = rows[bit];
  const bool isShuffled = HandlerShuffle::IsOn();
  // With shuffling on, the sort key determines the position: rank 7 in a row of 2 gives 7 % 3 = 1,
  // between the two. Otherwise the order is that of registration.
  row.insert(isShuffled ? row.begin() + HandlerShuffle::RankOf(description.SortKey()) % (row.size() + 1) : row.end(),
             &description);
}

}  // namespace

bool NodeRegistry::RegisterDescription(const NodeDescription& description) {
  if (description.IsEmpty || IsRegistered(description)) return false;
  registered.Set(description.Index);
  for (const ClassInfo* type : description.RequiredTypes) AddTo(byComponent, *type, description);
  for (const ClassInfo* type : description.ExcludedTypes) {
    // An excluded type goes into both tables, because gaining or losing it can also change a
    // match.
    AddTo(byComponent, *type, description);
    AddTo(byExcluded, *type, description);
  }
  if (description.RequiredTypes.empty()) withoutRequirements.push_back(&description);
  all.push_back(&description);
  return true;
}

// The reference may become invalid when a later registration adds rows.
const INodeRegistry::Descriptions& NodeRegistry::DescriptionsMentioning(const ClassInfo& type) const {
  return RowOf(byComponent, type);
}

const INodeRegistry::Descriptions& NodeRegistry::DescriptionsExcluding(const ClassInfo& type) const {
  return RowOf(byExcluded, type);
}

bool NodeRegistry::IsRegistered(const NodeDescription& description) const { return registered.Get(description.Index); }

}  // namespace game
