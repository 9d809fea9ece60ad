// The program itself, started as ./run starts it.

#include <gmock/gmock.h>
#include <signal.h>
#include <sys/wait.h>

#include "platform/core/core.h"

using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

const fs::path BuildFolder = fs::read_symlink("/proc/self/exe").parent_path();

/// A command that runs in the build's folder, for a person whose home is `home`.
class Process {
 public:
  Process(const fs::path& home, const std::string& command) {
    const std::string line = platform::FormatText(
        "cd '{0}'; export HOME='{1}'; unset XDG_DATA_HOME XDG_CONFIG_HOME XDG_CACHE_HOME; echo $$; exec {2} 2>&1",
        BuildFolder.string(), home.string(), command);
    pipe = popen(line.c_str(), "r");
    ReadUntil("\n");
    id = std::stoi(Output);
  }
  ~Process() {
    if (pipe) Interrupt();
  }

  bool ReadUntil(std::string_view text) {
    char line[4096];
    while (std::fgets(line, sizeof line, pipe)) {
      Output += line;
      if (std::string_view(line).find(text) != std::string_view::npos) return true;
    }
    return false;
  }
  int ExitCode() {
    while (ReadUntil("\n")) continue;
    const int status = pclose(std::exchange(pipe, nullptr));
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
  }
  int Interrupt() {
    kill(id, SIGINT);
    return ExitCode();
  }

  std::string Output;

 private:
  std::FILE* pipe;
  int id;
};

}  // namespace

// One test, since only one game runs in an installation.
TEST(Program, TellsByItsExitCodeWhetherTheGameWasReached) {
  if (!fs::exists(BuildFolder / "game") || !fs::exists(BuildFolder / "practice_server")) {
    GTEST_SKIP() << "game and practice_server are not built";
  }
  std::string home = fs::temp_directory_path() / "home-XXXXXX";
  ASSERT_TRUE(mkdtemp(home.data()));
  platform::ScopeExit tidy([&] { fs::remove_all(home); });

  Process first(home, "../../tools/play . --seconds 60");
  ASSERT_TRUE(first.ReadUntil("Connected to the game server")) << first.Output;
  EXPECT_THAT(first.Output, testing::ContainsRegex("[0-9] ms  RemoteConfigStep"));
  Process second(home, "./game --seconds 60");
  EXPECT_EQ(second.ExitCode(), 1);
  EXPECT_THAT(second.Output, HasSubstr("runs already"));
  EXPECT_EQ(first.Interrupt(), 0);
  EXPECT_THAT(first.Output, HasSubstr("Scene released"));

  Process timed(home, "../../tools/play . --seconds 4");
  EXPECT_EQ(timed.ExitCode(), 0) << timed.Output;

  Process alone(home, "./game -endpoint=1 --seconds 1");  // nobody listens there
  EXPECT_EQ(alone.ExitCode(), 1);
  EXPECT_THAT(alone.Output, HasSubstr("The game was not reached"));
}
