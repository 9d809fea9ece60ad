#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an object such as a mine: only an enemy can trigger its explosion.
struct HostileHitMarker : PlainComponent, SharedMarker {};

}  // namespace game
