#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On the entity of the connection to the game server, as long as the connection lasts.
struct SessionComponent : PlainComponent, SharedMarker {};

/// On the lobby: exists while the player is in the menu, not in a battle.
struct LobbyComponent : PlainComponent, SharedMarker {};

}  // namespace game
