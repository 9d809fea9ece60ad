/*
 * Numbers component types for quick lookup by class index, and maps classes to ids and back.
 */
#include "framework/entities/type_ids.h"

namespace game {

std::vector<unsigned> ComponentTypeIndex::bits;

unsigned ComponentTypeIndex::Assign(const ClassInfo& type) {
  static unsigned last = 0;
  if (bits.size() <= type.Index) bits.resize(type.Index + 1);
  // Counting starts at 1, so the zeros that resize fills in stay distinct from assigned numbers.
  return bits[type.Index] = ++last;
}

void ComponentTypeIndex::Process(Handler& handler) {
  for (const ClassInfo* type : handler.Signature.ComponentTypes) IndexOf(*type);
}

std::int64_t TypeIdMap::GetOrCreate(const ClassInfo& type) {
  if (ids.Contains(&type)) return ids.Get(&type);
  std::int64_t id = factory(type);
  // TypeOf needs one class for each id, so an id already in use is rejected before anything is
  // stored.
  if (ids.ContainsValue(id)) throw DuplicateTypeIdException(type);
  ids.Add(&type, id);
  return id;
}

const ClassInfo& TypeIdMap::TypeOf(std::int64_t id) const {
  if (!ids.ContainsValue(id)) throw UnknownTypeIdException(id);
  return *ids.GetKey(id);
}

}  // namespace game
