#pragma once

#include "net/clock/server_clock.h"
#include "net/server/game_server.h"

namespace game {

class PracticePlayer;

/// The clock of a program that is the server: it has no offset.
struct OwnClock : IServerClock {
  std::int64_t OffsetMs() override { return 0; }
  void SetOffset(std::int64_t) override {}
  void Start(std::int64_t) override {}
  void Correct(std::int64_t) override {}
};

/// The practice server. Each player has a menu of their own; people meet in battles.
class PracticeServer {
 public:
  explicit PracticeServer(int port = 0);  // 0 chooses a free port
  ~PracticeServer();

  int Port() const { return server.Port(); }
  void Poll(double seconds);  // seconds since the start
  bool IsEmpty() const { return players.empty(); }
  const std::vector<std::unique_ptr<PracticePlayer>>& Players() const { return players; }  // in the order of connection
  PracticePlayer& Player() const;  // the first one; throws without one

 private:
  GameServer server;
  std::vector<std::unique_ptr<PracticePlayer>> players;
  double now = 0, nextSave = 0;
};

}  // namespace game
