#pragma once

#include "framework/framework.h"

namespace game {

/// On parts of the battle display that have the colour of a side. The player's own side is always blue, whatever its
/// number.
struct SideColour : Behaviour {
  std::uint8_t Side = 1;
  FIELDS(Behaviour, Side)
};

}  // namespace game
