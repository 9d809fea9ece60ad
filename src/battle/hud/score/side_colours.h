#pragma once

#include "framework/framework.h"

namespace game {

/// On what the display shows in the colour of a side: blue is the person's own, whichever number that has.
struct SideColour : Behaviour {
  std::uint8_t Side = 1;
  FIELDS(Behaviour, Side)
};

}  // namespace game
