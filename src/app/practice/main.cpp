#include <poll.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdio>

#include "app/practice/practice_server.h"
#include "app/practice/practice_web.h"
#include "net/clock/server_clock.h"

namespace {

/// The server's own time needs no translation.
struct OwnClock : game::IServerClock {
  std::int64_t OffsetMs() override { return 0; }
  void SetOffset(std::int64_t) override {}
  void Start(std::int64_t) override {}
  void Correct(std::int64_t) override {}
};

}  // namespace

/// usage: practice_server CONTENT     serves this folder and the game; says its port, and ends when nobody listens to
/// that any more
int main(int argc, char** argv) {
  if (argc != 2) {
    std::fprintf(stderr, "usage: practice_server CONTENT\n");
    return 2;
  }
  std::signal(SIGINT, SIG_IGN);  // meant for the game, which then goes, and this with it
  game::ServiceRegistry::Instance().Register<game::IServerClock>(std::make_shared<OwnClock>());
  game::PracticeServer server;
  game::PracticeWeb web(argv[1], server.Port());
  std::printf("%d\n", web.Port());
  std::fflush(stdout);

  auto start = std::chrono::steady_clock::now();
  for (pollfd reader{STDOUT_FILENO, 0, 0}; poll(&reader, 1, 2) == 0;) {
    server.Poll(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
  }
}
