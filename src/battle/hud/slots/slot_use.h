#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// The player uses the module of this slot.
struct SlotUseRequest : EcsEvent, SharedMarker {};

}  // namespace game
