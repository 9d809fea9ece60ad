#pragma once

#include "platform/machine/input.h"

namespace game {

using platform::KeyCode;

/// Returns the names of keys for the player.
struct KeyText {
  static std::string ForKeyCode(KeyCode key);
};

}  // namespace game
