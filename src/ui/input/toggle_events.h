#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// Of a `LabeledToggle`, to its own entity.
struct ToggleOnEvent : EcsEvent {};
struct ToggleOffEvent : EcsEvent {};

// Of toggles that stand for another entity, to that one.
struct ToggleOnComponent : PlainComponent {};
struct EntityToggleOnEvent : EcsEvent {};
struct EntityToggleOffEvent : EcsEvent {};

}  // namespace game
