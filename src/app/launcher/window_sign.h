#pragma once

#include <filesystem>
#include <string_view>

namespace game {

/// The name and icon of the game on the desktop.
struct WindowSign {
  static constexpr std::string_view Name = "Vehicle combat";  // until the texts of the player's language are loaded

  static std::filesystem::path Icon();
  static void Show();
};

}  // namespace game
