#include <poll.h>
#include <sys/stat.h>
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

/// Opens the accounts of this computer's player. Their file is in the folder where the game keeps its own data.
void OpenAccounts() {
  constexpr double ticksPerSecond = 1e7;
  game::PracticeDay::Start() = static_cast<double>(platform::WallClock::Local()) / ticksPerSecond;
  platform::MachineSteps::BeginRun({}, {}, {});
  using platform::Application;
  game::AccountsFile::Open(Application::LocalDataPath() / Application::ProductName() / "accounts.json");
}

/// Has no offset, because this program is the server.
struct OwnClock : game::IServerClock {
  std::int64_t OffsetMs() override { return 0; }
  void SetOffset(std::int64_t) override {}
  void Start(std::int64_t) override {}
  void Correct(std::int64_t) override {}
};

volatile std::sig_atomic_t isStopped = 0;
void Stop(int) { isStopped = 1; }

/// Ends the server on a signal, so that it can tell its players. A server that was started for a game ignores Ctrl+C,
/// which is meant for the game; the server ends after it.
void HandleSignals() {
  struct stat output{};
  const bool isForGame = fstat(STDOUT_FILENO, &output) == 0 && S_ISFIFO(output.st_mode);
  std::signal(SIGINT, isForGame ? SIG_IGN : Stop);
  std::signal(SIGTERM, Stop);
}

int Serve(const char* content) {
  game::ServiceRegistry::Instance().Register<game::IServerClock>(std::make_shared<OwnClock>());
  OpenAccounts();
  game::PracticeServer server;
  game::PracticeWeb web(content, server.Port());
  std::printf("%d\n", web.Port());
  std::fflush(stdout);

  const double start = platform::MachineClock::Seconds();
  for (pollfd reader{STDOUT_FILENO, 0, 0}; isStopped == 0 && poll(&reader, 1, 2) == 0;) {
    server.Poll(platform::MachineClock::Seconds() - start);
  }
  return 0;
}

}  // namespace

/// usage: practice_server CONTENT     runs the game server, and a web server for the folder CONTENT. Prints the port of
///                                    the web server. Ends on a signal, or when nothing reads its output.
///        practice_server --classes   prints all classes that the game and a server exchange
int main(int argc, char** argv) {
  if (argc != 2) return std::fprintf(stderr, "usage: practice_server CONTENT, or practice_server --classes\n"), 2;
  HandleSignals();
  try {
    if (std::string_view(argv[1]) == "--classes") return std::printf("%s", game::ClassList::Text().c_str()), 0;
    return Serve(argv[1]);
  } catch (const std::exception& error) {
    return std::fprintf(stderr, "practice_server: %s\n", platform::DescribeError(error).c_str()), 1;
  }
}
