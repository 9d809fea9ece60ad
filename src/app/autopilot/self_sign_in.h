#pragma once

#include <string_view>

namespace game {

/// How the game signs in to a practice server without a player.
struct PracticeAccess {
  static constexpr std::string_view DefaultLogin = "player";
  static constexpr std::string_view Password = "practice";  // of all accounts that have no password of their own

  /// True if the game fills in its sign-in form itself. Off by default.
  static bool& SignsInByItself();
};

}  // namespace game
