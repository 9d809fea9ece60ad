#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <csignal>

#include "platform/core/core.h"

namespace fs = std::filesystem;

/// Runs the condition until it is true, for at most 20 seconds.
static bool Await(const std::function<bool()>& condition) {
  for (int tries = 0; tries < 2000 && !condition(); ++tries) usleep(10'000);
  return condition();
}

TEST(ServerProgram, SignalsEndAServerThatRunsAlone) {
  const fs::path build = fs::read_symlink("/proc/self/exe").parent_path();
  std::string home = fs::temp_directory_path() / "server-XXXXXX";
  ASSERT_TRUE(mkdtemp(home.data()));
  const platform::ScopeExit tidy([&] { fs::remove_all(home); });
  for (const int signal : {SIGINT, SIGTERM}) {
    const std::string output = platform::FormatText("{0}/output{1}", home, signal);
    const pid_t server = fork();
    if (server == 0) {
      dup2(open(output.c_str(), O_CREAT | O_WRONLY, 0600), STDOUT_FILENO);
      for (const char* folder : {"HOME", "XDG_DATA_HOME"}) setenv(folder, home.c_str(), 1);
      execl((build / "practice_server").c_str(), "practice_server", (build / "content").c_str(), nullptr);
      _exit(127);
    }
    EXPECT_TRUE(Await([&] { return fs::exists(output) && fs::file_size(output) > 0; })) << "it prints its port";
    int status = 0;
    bool hasEnded = false;
    kill(server, signal);
    EXPECT_TRUE(Await([&] { return hasEnded = hasEnded || waitpid(server, &status, WNOHANG) == server; })) << signal;
    EXPECT_EQ(status, 0) << signal;
    if (!hasEnded) kill(server, SIGKILL), waitpid(server, nullptr, 0);
  }
}
