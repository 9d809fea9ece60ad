#pragma once

#include "framework/framework.h"

namespace game {

/// Axes and buttons that menus read from the engine itself, whatever the player has bound.
struct InputNames {
  static constexpr std::array Names{"SelectionX", "SelectionY", "Cancel", "Submit"};

  static float Axis0();  // -1 to 1
  static float Axis1();
  static bool Button2Down();  // in the frame in which it went down
  static bool Button3Down();
};

}  // namespace game
