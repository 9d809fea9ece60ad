#pragma once

#include "net/server/game_server.h"

namespace game {

class PracticePlayer;

/// The game server of this machine: everybody who connects has a world of his own.
class PracticeServer {
 public:
  PracticeServer();
  ~PracticeServer();

  int Port() const { return server.Port(); }
  void Poll(double seconds);       // since its start
  PracticePlayer& Player() const;  // the one who is there

 private:
  void Advance(ServerClient& client, PracticePlayer& player) const;

  GameServer server;
  std::map<ServerClient*, std::unique_ptr<PracticePlayer>> players;
  double now = 0, nextSave = 0;
};

}  // namespace game
