/*
 * Decides whether a row accepts another entity by looking up its id in the row's set. A marker on
 * the row makes one check stricter and the other looser.
 */
#include "extras/menus/lists/row_filters.h"

#include "framework/needs/log.h"
#include "framework/nodes/part_of.h"

namespace game {

REGISTER(FilterIdSetComponent);
REGISTER(FilterIdComponent);
REGISTER(FilterPassComponent);
REGISTER(FilterAltComponent);

static bool IsListed(const IEntity& row, const IEntity& other) {
  return PartOf<FilterIdSetComponent>(row).Ids.Contains(PartOf<FilterIdComponent>(other).Id);
}

bool RowFilters::Accepts(const IEntity& row, const IEntity& other) {
  return IsListed(row, other) && row.HasComponentOf<FilterPassComponent>();
}

bool RowFilters::AcceptsLogged(const IEntity& row, const IEntity& other) {
  // The logged value is negated. With ids 1 and 2 and the other id 3, it is true, and only a
  // FilterAltComponent makes the result true.
  Debug::Log(FormatText("Row {0} lacks the id: {1}", row, !IsListed(row, other)));
  return IsListed(row, other) || row.HasComponentOf<FilterAltComponent>();
}

}  // namespace game
