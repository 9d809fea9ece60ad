#pragma once

#include <string>

namespace game {

/// Lists all classes that the game and a server exchange, for developers of a server. Each class has a line, such as
/// `component LevelComponent 0123456789ABCDEF: Level int32`. The fields have the order in which they are sent.
struct ClassList {
  static std::string Text();
};

}  // namespace game
