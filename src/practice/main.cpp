#include <poll.h>
#include <sys/stat.h>
#include <unistd.h>

#include <charconv>
#include <csignal>
#include <cstdio>

#include "platform/core/machine_clock.h"
#include "platform/core/time.h"
#include "platform/machine/application.h"
#include "platform/machine/frame_steps.h"
#include "practice/accounts_file.h"
#include "practice/class_list.h"
#include "practice/practice_server.h"
#include "practice/practice_web.h"
#include "practice/server_port.h"
#include "practice/timeline.h"

namespace {

/// Returns the file with the accounts of this computer's player. It is in the folder where the game keeps its own data.
std::filesystem::path BeginRun() {
  constexpr double ticksPerSecond = 1e7;
  game::PracticeDay::Start() = static_cast<double>(platform::WallClock::Local()) / ticksPerSecond;
  platform::MachineSteps::BeginRun({}, {}, {});
  using platform::Application;
  return Application::LocalDataPath() / Application::ProductName() / "accounts.json";
}

volatile std::sig_atomic_t isStopped = 0;
void Stop(int) { isStopped = 1; }

/// Ends the server on a signal, so that it can tell its players. A server that was started for a game ignores Ctrl+C,
/// which is meant for the game, and a closed terminal; the server ends after the game.
void HandleSignals() {
  struct stat output{};
  const bool isForGame = fstat(STDOUT_FILENO, &output) == 0 && S_ISFIFO(output.st_mode);
  std::signal(SIGINT, isForGame ? SIG_IGN : Stop);
  if (isForGame) std::signal(SIGHUP, SIG_IGN), std::signal(SIGPIPE, SIG_IGN);
  std::signal(SIGTERM, Stop);
}

void Print(int port) {
  std::printf("%d\n", port);
  std::fflush(stdout);
}

/// Lets the game use a server that already runs for another game. Returns when the game has ended.
int LeaveTo(int port) {
  Print(port);
  constexpr int forever = -1;
  pollfd reader{STDOUT_FILENO, 0, 0};
  poll(&reader, 1, forever);
  return 0;
}

/// With a port, always serves itself: the web server at this port, and the game server at the next one.
int Serve(const char* content, int port) {
  game::ServiceRegistry::Instance().Register<game::IServerClock>(std::make_shared<game::OwnClock>());
  const std::filesystem::path accounts = BeginRun();
  game::ServerPort known(accounts, content);
  int other = 0;
  const auto isServed = [&] { return port == 0 && (other = known.Find()) != 0; };
  if (!game::AccountsFile::Open(accounts, isServed)) return LeaveTo(other);
  game::PracticeServer server(port == 0 ? 0 : port + 1);
  game::PracticeWeb web(content, server.Port(), port);
  const bool isKnown = game::AccountsFile::IsOpen();
  if (isKnown) known.Publish(web.Port());
  Print(web.Port());

  const double start = platform::MachineClock::Seconds();
  for (pollfd reader{STDOUT_FILENO, 0, 0}; isStopped == 0;) {
    if (poll(&reader, 1, 2) > 0) reader.fd = -1;  // the game has ended, but others may still play
    if (reader.fd < 0 && server.IsEmpty() && (!isKnown || known.Withdraw())) break;
    server.Poll(platform::MachineClock::Seconds() - start);
  }
  return 0;
}

/// Returns 0 if the text is no port. The next port must exist, too.
int PortOf(std::string_view text) {
  int port = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), port);
  return error == std::errc() && end == text.data() + text.size() && port > 0 && port < 65535 ? port : 0;
}

}  // namespace

/// usage: practice_server CONTENT [PORT]   runs the game server, and a web server for the folder CONTENT. Prints the
///                                         port of the web server. Ends on a signal, or when nothing reads its output
///                                         and no game is connected. If such a server already runs, prints the port of
///                                         that one. With PORT, the web server has this port, and the game server the
///                                         next one.
///        practice_server --classes        prints all classes that the game and a server exchange
int main(int argc, char** argv) {
  const int port = argc == 3 ? PortOf(argv[2]) : 0;
  if (argc != 2 && port == 0)
    return std::fprintf(stderr, "usage: practice_server CONTENT [PORT], or practice_server --classes\n"), 2;
  HandleSignals();
  try {
    if (std::string_view(argv[1]) == "--classes") return std::printf("%s", game::ClassList::Text().c_str()), 0;
    return Serve(argv[1], port);
  } catch (const std::exception& error) {
    return std::fprintf(stderr, "practice_server: %s\n", platform::DescribeError(error).c_str()), 1;
  }
}
