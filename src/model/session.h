#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The connection to the game server, as long as it lasts.
struct SessionComponent : PlainComponent, SharedMarker {};

/// Of a player who is in the menu and not in a battle.
struct LobbyComponent : PlainComponent, SharedMarker {};

}  // namespace game
