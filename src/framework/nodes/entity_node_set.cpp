/*
 * Keeps a list of description pointers without duplicates; identity is the address, which works
 * because equal descriptions share one object.
 */
#include "framework/nodes/entity_node_set.h"

namespace game {

bool EntityNodeSet::Add(const NodeDescription& description) {
  if (Contains(description)) return false;
  matched.push_back(&description);
  return true;
}

bool EntityNodeSet::Remove(const NodeDescription& description) {
  auto found = std::find(matched.rbegin(), matched.rend(), &description);
  if (found == matched.rend()) return false;
  // The base of a reverse iterator lies one element further on, hence the step by next.
  matched.erase(std::next(found).base());
  return true;
}

bool EntityNodeSet::Contains(const NodeDescription& description) const {
  return std::find(matched.begin(), matched.end(), &description) != matched.end();
}

}  // namespace game
