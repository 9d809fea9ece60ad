#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// To the entity of a popup. The code that opened the popup handles these events.
struct PopupClosedEvent : EcsEvent {};
struct DialogFirstButtonEvent : EcsEvent {};
struct DialogSecondButtonEvent : EcsEvent {};  // the player has agreed

/// On the entity of a popup while it is open.
struct PopupOpenMarker : PlainComponent {};

}  // namespace game
