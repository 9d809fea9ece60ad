#pragma once

#include "framework/event.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To a slot: the player uses its module.
struct SlotUseRequest : EcsEvent, SharedMarker {};

/// To a slot whose module was used: starts the effects. Sent only once for each use, even if the player presses the key
/// again before the server answers.
struct ChargeUsedEvent : EcsEvent {};

}  // namespace game
