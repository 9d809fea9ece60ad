#pragma once

#include "framework/framework.h"

namespace game {

/// Reads the axes and buttons of menus. The player cannot rebind them.
struct InputNames {
  static constexpr std::array Names{"SelectionX", "SelectionY", "Cancel", "Submit"};

  static float Axis0();  // -1 to 1
  static float Axis1();
  static bool Button2Down();  // true in the frame in which "Cancel" was pressed
  static bool Button3Down();
};

}  // namespace game
