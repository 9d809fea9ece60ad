#pragma once

#include "framework/event.h"

namespace game {

// To the entity of a text field.
struct InputTextChangedEvent : EcsEvent {};
struct InputEditEndedEvent : EcsEvent {};  // with a text in it

}  // namespace game
