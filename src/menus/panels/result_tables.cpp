/*
 * Finds a player's record in the result of a battle and writes the result as text.
 */
#include "menus/panels/result_tables.h"

#include <algorithm>

namespace game {

REGISTER(ResultComponent);

// Searches ListA, ListB and ListC in this order and returns the first match. The reference points
// into the list, so it must not be kept after the list changes.
const ResultRecord& IdLookupTables::Find(EntityId id) const {
  for (const auto* list : {&ListA, &ListB, &ListC}) {
    if (auto found = std::ranges::find(*list, id, &ResultRecord::RecordId); found != list->end()) return *found;
  }
  throw KeyNotFoundError(FormatText("the result has no record of {0}", id));
}

std::string IdLookupTables::ToText() const { return "IdLookupTables " + ToJson(*this); }

}  // namespace game
