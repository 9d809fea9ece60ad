#pragma once

#include "app/practice/timeline.h"
#include "net/server/game_server.h"

namespace game {

/// What the practice server does with one player: the menu, a battle, and the menu again.
class PracticePlayer {
 public:
  PracticePlayer(ServerClient& client, double now);
  void Advance(double seconds);

 private:
  void ShareLobby();
  std::int64_t Milliseconds() const { return static_cast<std::int64_t>(timeline.Now * 1000); }

  ServerClient& client;
  Timeline timeline;
  EntityId lobby = 2;
};

}  // namespace game
