#include <gtest/gtest.h>
#include <sys/wait.h>

#include "platform/core/core.h"

namespace fs = std::filesystem;

TEST(ServerProgram, SignalsEndAServerThatRunsAlone) {
  const fs::path build = fs::read_symlink("/proc/self/exe").parent_path();
  std::string home = fs::temp_directory_path() / "server-XXXXXX";
  ASSERT_TRUE(mkdtemp(home.data()));
  const platform::ScopeExit tidy([&] { fs::remove_all(home); });
  for (const char* signal : {"INT", "TERM"}) {
    const std::string command = platform::FormatText(
        "env -i HOME='{0}' timeout --preserve-status --signal={1} --kill-after=5 1 "
        "'{2}/practice_server' '{2}/content' >'{0}/output'",
        home, signal, build.string());
    const int status = std::system(command.c_str());
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << signal << ": " << status;
    EXPECT_GT(fs::file_size(home + "/output"), 0) << "it was running";
  }
}
