/*
 * Decides whether a row accepts another entity by looking up that entity's id in the row's set;
 * `Accepts` also demands a component on the row, while `AcceptsLogged` takes a component in place
 * of the id.
 */
#include "menus/lists/row_filters.h"

#include "framework/extras/part_of.h"
#include "framework/needs/log.h"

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
  // Logs true when the id is missing, even if `FilterAltComponent` then lets the row pass.
  Debug::Log(FormatText("Row {0} lacks the id: {1}", row, !IsListed(row, other)));
  return IsListed(row, other) || row.HasComponentOf<FilterAltComponent>();
}

}  // namespace game
