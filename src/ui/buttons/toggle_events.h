#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// From a `LabeledToggle`, to its own entity.
struct ToggleOnEvent : EcsEvent {};
struct ToggleOffEvent : EcsEvent {};

/// On the `Model` of a ToggleRelay while the toggle is on.
struct ToggleOnComponent : PlainComponent {};

// To the `Entity` of an EntityToggle.
struct EntityToggleOnEvent : EcsEvent {};
struct EntityToggleOffEvent : EcsEvent {};

}  // namespace game
