#pragma once

#include "net/server/game_server.h"

namespace game {

/// Translates texts of the practice server from English to the language of the player's game.
struct PracticeWords {
  static void Translate(const ServerClient& client, std::span<const ComponentPointer> components);
  static void Translate(const ServerClient& client, Described& object);
  static std::string Translated(const ServerClient& client, std::string text);
  static bool HasGerman(std::string_view text);
};

}  // namespace game
