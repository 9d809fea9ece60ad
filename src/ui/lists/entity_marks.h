#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The entity waits for the answer to a request, or a popup shows it.
struct MarkedComponent : PlainComponent {};

/// The entity's activity has started: labels, rosters and countdowns leave it alone.
struct ProgressStartedMarker : PlainComponent, SharedMarker {};

}  // namespace game
