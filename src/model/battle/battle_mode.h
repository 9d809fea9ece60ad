#pragma once

#include "platform/core/core.h"

namespace game {

/// Says what a battle is about. Messages and files contain the modes as numbers.
enum class BattleModeKind : std::uint8_t { FreeForAll, Teams, Flags, Points, LastStanding };
NAMES(BattleModeKind, FreeForAll, Teams, Flags, Points, LastStanding)

}  // namespace game
