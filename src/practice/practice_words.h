#pragma once

#include "net/server/game_server.h"

namespace game {

/// Translates texts of the practice server from English to the language of the player's game.
struct PracticeWords {
  /// Returns the text in the player's language. A number in brackets can follow the text, as in "Reload (0.25 s)".
  static std::string Translated(const ServerClient& client, std::string_view text);
  static bool HasGerman(std::string_view text);
};

}  // namespace game
