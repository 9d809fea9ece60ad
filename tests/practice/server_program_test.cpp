/*
 * Runs the practice_server program as child processes and checks when they end. The servers of one
 * test share a temporary home folder and print their port to the file or pipe given as standard
 * output. A game is a pipe's read end: the test reads the port from it and closes it to end the
 * game. A server without a game is ended by signals instead.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <csignal>

#include "platform/core/core.h"

namespace fs = std::filesystem;

/// Runs the condition until it is true, for at most 20 seconds.
static bool Await(const std::function<bool()>& condition) {
  for (int tries = 0; tries < 2000 && !condition(); ++tries) usleep(10'000);
  // This runs the condition again after it succeeded, so it has to stay true. waitpid reports an
  // ended child just once, which is why callers keep its success in a flag.
  return condition();
}

namespace {

class ServerProgram : public testing::Test {
 protected:
  ServerProgram() { EXPECT_TRUE(mkdtemp(home.data())); }
  ~ServerProgram() override { fs::remove_all(home); }

  pid_t Start(int output) const {
    const pid_t server = fork();
    if (server != 0) return server;
    dup2(output, STDOUT_FILENO);
    for (const char* folder : {"HOME", "XDG_DATA_HOME"}) setenv(folder, home.c_str(), 1);
    const fs::path build = fs::read_symlink("/proc/self/exe").parent_path();
    execl((build / "practice_server").c_str(), "practice_server", (build / "content").c_str(), nullptr);
    _exit(127);
  }

  std::string home = fs::temp_directory_path() / "server-XXXXXX";
};

/// A server that was started for a game, which reads the port from a pipe and keeps the pipe open.
struct ServerOfGame {
  explicit ServerOfGame(const std::function<pid_t(int output)>& start) {
    int ends[2];
    // Close-on-exec keeps a later server from inheriting an earlier game's read end, which would
    // hold that pipe open after EndGame. The copy made by dup2 lacks the flag, so standard output
    // survives execl.
    EXPECT_EQ(pipe2(ends, O_CLOEXEC), 0);
    Process = start(ends[1]);
    // If this copy stayed open, read would block instead of returning 0 when the server ends
    // without printing.
    close(ends[1]);
    Game = ends[0];
    char text[20] = {};
    EXPECT_GT(read(Game, text, sizeof text - 1), 0);
    Port = std::atoi(text);
  }
  ~ServerOfGame() {
    if (!HasEnded()) kill(Process, SIGKILL), waitpid(Process, nullptr, 0);
  }
  void EndGame() const { close(Game); }
  bool HasEnded() { return hasEnded = hasEnded || waitpid(Process, nullptr, WNOHANG) == Process; }

  pid_t Process;
  int Game, Port;

 private:
  bool hasEnded = false;
};

}  // namespace

TEST_F(ServerProgram, TwoGamesUseTheServerOfTheFirst) {
  const auto start = [this](int output) { return Start(output); };
  ServerOfGame first(start), second(start);
  EXPECT_GT(first.Port, 0);
  EXPECT_EQ(second.Port, first.Port);
  first.EndGame();
  usleep(300'000);
  EXPECT_FALSE(first.HasEnded()) << "the second game still needs it";
  second.EndGame();
  EXPECT_TRUE(Await([&] { return second.HasEnded() && first.HasEnded(); }));
  ServerOfGame third(start);
  EXPECT_GT(third.Port, 0);
  third.EndGame();
  EXPECT_TRUE(Await([&] { return third.HasEnded(); })) << "it does not wait for the servers before it";
}

TEST_F(ServerProgram, SignalsEndAServerThatRunsAlone) {
  for (const int signal : {SIGINT, SIGTERM}) {
    const std::string output = platform::FormatText("{0}/output{1}", home, signal);
    const pid_t server = Start(open(output.c_str(), O_CREAT | O_WRONLY | O_CLOEXEC, 0600));
    EXPECT_TRUE(Await([&] { return fs::exists(output) && fs::file_size(output) > 0; })) << "it prints its port";
    int status = 0;
    bool hasEnded = false;
    kill(server, signal);
    EXPECT_TRUE(Await([&] { return hasEnded = hasEnded || waitpid(server, &status, WNOHANG) == server; })) << signal;
    // Status 0 means a normal exit with code 0; death by the signal itself would leave a nonzero
    // status.
    EXPECT_EQ(status, 0) << signal;
    if (!hasEnded) kill(server, SIGKILL), waitpid(server, nullptr, 0);
  }
}
