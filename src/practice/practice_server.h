#pragma once

#include "net/server/game_server.h"

namespace game {

class PracticePlayer;

/// The practice server. Each player has a menu of their own; people meet in battles.
class PracticeServer {
 public:
  PracticeServer();
  ~PracticeServer();

  int Port() const { return server.Port(); }
  void Poll(double seconds);       // seconds since the start
  PracticePlayer& Player() const;  // the connected player; throws without one

 private:
  static void Guard(ServerClient& client, const std::function<void()>& action);

  GameServer server;
  std::map<ServerClient*, std::unique_ptr<PracticePlayer>> players;
  double now = 0, nextSave = 0;
};

}  // namespace game
