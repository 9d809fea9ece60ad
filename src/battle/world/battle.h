#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The battle that the player is in. The server shares it first and takes it away last.
struct BattleComponent : PlainComponent, SharedMarker {};

}  // namespace game
