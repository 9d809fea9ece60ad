/*
 * Declares the event that takes the menu to the OtherPlayers screen.
 */
#pragma once

#include "framework/event.h"

namespace game {

struct MenuNavigationOpenPlayersEvent : EcsEvent {};

}  // namespace game
