#pragma once

#include <string_view>

namespace game {

/// Lets the game sign in to a practice server without a player.
struct PracticeAccess {
  static constexpr std::string_view DefaultLogin = "player";
  static constexpr std::string_view Password = "practice";  // for accounts without a password of their own

  /// Whether the game fills in the sign-in form itself. Off by default.
  static bool& SignsInByItself();
};

}  // namespace game
