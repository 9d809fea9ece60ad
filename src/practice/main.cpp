#include <poll.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "net/clock/server_clock.h"
#include "platform/core/machine_clock.h"
#include "platform/core/time.h"
#include "platform/machine/application.h"
#include "platform/machine/frame_steps.h"
#include "practice/accounts_file.h"
#include "practice/class_list.h"
#include "practice/practice_rules.h"
#include "practice/practice_server.h"
#include "practice/practice_web.h"

namespace {

/// Those of the person at this machine stay here, beside what the game itself keeps.
void OpenAccounts() {
  constexpr double ticksPerSecond = 1e7;
  game::PracticeDay::Start() = static_cast<double>(platform::WallClock::Local()) / ticksPerSecond;
  platform::MachineSteps::BeginRun({}, {}, {});
  using platform::Application;
  game::AccountsFile::Open(Application::LocalDataPath() / Application::ProductName() / "accounts.json");
}

/// The server's own time needs no translation.
struct OwnClock : game::IServerClock {
  std::int64_t OffsetMs() override { return 0; }
  void SetOffset(std::int64_t) override {}
  void Start(std::int64_t) override {}
  void Correct(std::int64_t) override {}
};

int Serve(const char* content) {
  game::ServiceRegistry::Instance().Register<game::IServerClock>(std::make_shared<OwnClock>());
  OpenAccounts();
  game::PracticeServer server;
  game::PracticeWeb web(content, server.Port());
  std::printf("%d\n", web.Port());
  std::fflush(stdout);

  const double start = platform::MachineClock::Seconds();
  for (pollfd reader{STDOUT_FILENO, 0, 0}; poll(&reader, 1, 2) == 0;) {
    server.Poll(platform::MachineClock::Seconds() - start);
  }
  return 0;
}

}  // namespace

/// usage: practice_server CONTENT     serves this folder and the game; says its port, and ends when nobody listens to
///                                    that any more
///        practice_server --classes   prints all that can travel
int main(int argc, char** argv) {
  if (argc != 2) return std::fprintf(stderr, "usage: practice_server CONTENT, or practice_server --classes\n"), 2;
  std::signal(SIGINT, SIG_IGN);  // meant for the game, which then goes, and this with it
  try {
    if (std::string_view(argv[1]) == "--classes") return std::printf("%s", game::ClassList::Text().c_str()), 0;
    return Serve(argv[1]);
  } catch (const std::exception& error) {
    return std::fprintf(stderr, "practice_server: %s\n", platform::DescribeError(error).c_str()), 1;
  }
}
