#pragma once

#include "net/server/game_server.h"

namespace game {

class PracticePlayer;

/// The practice server. Each player who connects has a world of their own.
class PracticeServer {
 public:
  PracticeServer();
  ~PracticeServer();

  int Port() const { return server.Port(); }
  void Poll(double seconds);       // seconds since the start
  PracticePlayer& Player() const;  // the connected player; throws without one

 private:
  void Advance(ServerClient& client, PracticePlayer& player) const;

  GameServer server;
  std::map<ServerClient*, std::unique_ptr<PracticePlayer>> players;
  double now = 0, nextSave = 0;
};

}  // namespace game
