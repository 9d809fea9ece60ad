#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// Takes the place of the vehicle's controls while the player types.
struct ChatTypingContext {
  static constexpr std::string_view Name = "ChatTyping";
};

/// The mouse may steer again. To the person's options, from panels that took it away.
struct MouseLookResumeEvent : EcsEvent {};

// On the chat's entity.
struct ChatTypingMarker : PlainComponent {};
struct ChatPointerDownMarker : PlainComponent {};

}  // namespace game
