#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On an entity that waits for the answer to a request, or that a popup shows.
struct MarkedComponent : PlainComponent {};

/// On an entity whose activity, such as a battle, has started. Labels, rosters and countdowns ignore the entity.
struct ProgressStartedMarker : PlainComponent, SharedMarker {};

}  // namespace game
