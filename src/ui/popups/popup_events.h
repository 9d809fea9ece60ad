#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// To the entity of a popup, for whoever opened it.
struct PopupClosedEvent : EcsEvent {};
struct DialogFirstButtonEvent : EcsEvent {};
struct DialogSecondButtonEvent : EcsEvent {};  // the player agrees

/// On the entity of a popup while it is open.
struct PopupOpenMarker : PlainComponent {};

}  // namespace game
