#pragma once

#include <string>

namespace game {

/// All that can travel, a class in each line, for whoever writes a server: `component LevelComponent 0123456789ABCDEF:
/// Level int32`. Fields stand in the order in which they travel.
struct ClassList {
  static std::string Text();
};

}  // namespace game
