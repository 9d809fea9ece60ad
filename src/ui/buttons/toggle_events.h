#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

// From a `LabeledToggle`, to its own entity.
struct ToggleOnEvent : EcsEvent {};
struct ToggleOffEvent : EcsEvent {};

// On an entity that a toggle represents, or to this entity.
struct ToggleOnComponent : PlainComponent {};
struct EntityToggleOnEvent : EcsEvent {};
struct EntityToggleOffEvent : EcsEvent {};

}  // namespace game
