#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a source that explodes only when an enemy triggers it.
struct HostileHitMarker : PlainComponent, SharedMarker {};

}  // namespace game
