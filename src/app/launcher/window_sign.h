#pragma once

#include <filesystem>
#include <string_view>

namespace game {

/// By what the desktop knows the game.
struct WindowSign {
  static constexpr std::string_view Name = "Vehicle combat";  // until the texts of his language are there

  static std::filesystem::path Icon();
  static void Show();
};

}  // namespace game
