#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To a slot: the player uses its module.
struct SlotUseRequest : EcsEvent, SharedMarker {};

}  // namespace game
