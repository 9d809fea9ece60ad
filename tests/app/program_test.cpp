/*
 * Starts the built game alone in an empty temporary folder and expects exit code 1 with a readable
 * message.
 */
#include <gmock/gmock.h>
#include <sys/wait.h>

#include "platform/machine/files.h"

using namespace platform;
namespace fs = std::filesystem;

// Runs the program in a folder that has none of its files.
TEST(Program, ProgramReportsMissingFilesAndExits) {
  const fs::path game = fs::read_symlink("/proc/self/exe").parent_path() / "game";
  if (!fs::exists(game)) GTEST_SKIP() << "the program is not built";
  // mkdtemp replaces the X characters in place, so folder then holds the real name.
  std::string folder = fs::temp_directory_path() / "bare-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder.data()));
  ScopeExit tidy([&] { fs::remove_all(folder); });
  fs::copy(game, folder);

  // The emptied environment needs LD_LIBRARY_PATH again for the shared libraries. A hanging game
  // ends with timeout's code 124, not 1.
  const std::string command =
      FormatText("cd '{0}' && env -i HOME='{0}' LD_LIBRARY_PATH='{1}' timeout 20 ./game >output 2>&1", folder,
                 game.parent_path().string());
  EXPECT_EQ(WEXITSTATUS(std::system(command.c_str())), 1);
  EXPECT_THAT(File::ReadAllText(folder + "/output"), testing::HasSubstr("The game cannot start: "));
}
