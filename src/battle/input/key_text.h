#pragma once

#include "platform/machine/input.h"

namespace game {

using platform::KeyCode;

/// Keys as people read them.
struct KeyText {
  static std::string ForKeyCode(KeyCode key);
};

}  // namespace game
