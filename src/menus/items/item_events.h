#pragma once

#include "framework/event.h"

namespace game {

/// To an item that the player looks at: the owned one, else the one on the market.
struct ItemSelectedEvent : EcsEvent {};

}  // namespace game
