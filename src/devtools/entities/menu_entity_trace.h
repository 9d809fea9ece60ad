#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// What happens to its entity in the menu is written to the console.
struct TracedMarker : PlainComponent, SharedMarker {};

}  // namespace game
