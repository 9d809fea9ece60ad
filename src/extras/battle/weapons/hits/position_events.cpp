/*
 * Formats the positions of both events as short texts, using the shared FormatText helper.
 */
#include "extras/battle/weapons/hits/position_events.h"

namespace game {

std::string PositionEvent::ToText() const { return FormatText("at {0}", Position); }
std::string TwoPositionEvent::ToText() const { return FormatText("from {0} to {1}", First, Second); }

}  // namespace game
