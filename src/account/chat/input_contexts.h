#pragma once

#include "framework/component.h"

namespace game {

// On the chat's entity.
struct ChatTypingMarker : PlainComponent {};
struct ChatPointerDownMarker : PlainComponent {};

}  // namespace game
