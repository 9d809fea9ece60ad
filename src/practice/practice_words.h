#pragma once

#include "net/server/game_server.h"

namespace game {

/// The practice server is written in English. Its words reach a player in the language that his game has told.
struct PracticeWords {
  static void Translate(const ServerClient& client, std::span<const ComponentPointer> components);
  static void Translate(const ServerClient& client, Described& object);
  static std::string Translated(const ServerClient& client, std::string text);
  static bool HasGerman(std::string_view text);
};

}  // namespace game
