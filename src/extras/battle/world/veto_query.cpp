/*
 * Sends a new query and grants permission unless a handler vetoes.
 */
#include "extras/battle/world/veto_query.h"

#include "framework/engine/event_dispatch.h"

namespace game {

bool VetoQuery::Ask() { return !EventDispatch::ScheduleNew<VetoQuery>().Vetoed; }

}  // namespace game
