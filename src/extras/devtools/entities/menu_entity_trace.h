#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Marks entities whose changes in the menu are logged.
struct TracedMarker : PlainComponent, SharedMarker {};

}  // namespace game
