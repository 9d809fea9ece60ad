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

/// The practice server. Each player who connects has a world of their own.
class PracticeServer {
 public:
  explicit PracticeServer(int port = 0);  // 0 chooses a free port
  ~PracticeServer();

  int Port() const { return server.Port(); }
  void Poll(double seconds);  // seconds since the start
  bool IsEmpty() const { return players.empty(); }
  PracticePlayer& Player() const;  // the connected player; throws without one

 private:
  void Advance(ServerClient& client, PracticePlayer& player) const;

  GameServer server;
  std::map<ServerClient*, std::unique_ptr<PracticePlayer>> players;
  double now = 0, nextSave = 0;
};

}  // namespace game
