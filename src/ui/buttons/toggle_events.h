#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// From a `LabeledToggle`, to the entity that is bound to the toggle, or else to the nearest entity above.
struct ToggleOnEvent : EcsEvent {};
struct ToggleOffEvent : EcsEvent {};

/// On the `Model` of a ToggleRelay while the toggle is on.
struct ToggleOnComponent : PlainComponent {};

// To the `Entity` of an EntityToggle.
struct EntityToggleOnEvent : EcsEvent {};
struct EntityToggleOffEvent : EcsEvent {};

}  // namespace game
