#pragma once

#include "framework/event.h"

namespace game {

// To the entity of a text field.
struct InputTextChangedEvent : EcsEvent {};
struct InputEditEndedEvent : EcsEvent {};  // only sent if the field is not empty

}  // namespace game
