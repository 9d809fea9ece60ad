/*
 * Checks that preferences outlast a run, a crash and other processes that use the same file.
 * PlayerPrefs changes values in memory; the end of a frame, Save or the end of the runtime writes
 * them, and the next Runtime with the same Options reads them again. The fixture gives each test
 * its own folder, and a test plays several runs by building one Runtime after another or by
 * starting a child process. A line of the file holds a type, a key and a value, separated by tabs.
 */
#include "platform/machine/preferences.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <thread>

#include "platform/core/testing.h"
#include "platform/machine/files.h"
#include "platform/runtime/runtime.h"
#include "support/child_process.h"

using namespace platform;

namespace {

struct PreferencesTest : testing::Test {
  PreferencesTest() {
    // mkdtemp writes the final name over the six X, so the string must be modifiable.
    std::string path = std::filesystem::temp_directory_path() / "preferences-XXXXXX";
    folder = mkdtemp(path.data());
    // The folder "new" does not exist yet, so the first save has to create it.
    file = folder / "new/preferences";
  }
  ~PreferencesTest() override { Directory::DeleteTree(folder); }
  RuntimeOptions Options() { return {.PreferencesFile = file}; }
  std::filesystem::path folder, file;
};

}  // namespace

TEST_F(PreferencesTest, AreKeptForTheNextRun) {
  // Contains the separators of the file format, and a backslash before an n, which must not come
  // back as a line break. It serves as key and as value.
  const std::string difficult = "two\nlines\tand \\n \u00e9\r";
  {
    Runtime runtime(Options());
    PlayerPrefs::SetInt("count", -3);
    PlayerPrefs::SetFloat("volume", 0.1f);
    PlayerPrefs::SetString(difficult, difficult);
    PlayerPrefs::SetInt("gone", 1);
    EXPECT_EQ(PlayerPrefs::GetInt("count"), -3);
    EXPECT_FALSE(File::Exists(file));
    runtime.Frame(0.1f);
    EXPECT_TRUE(File::Exists(file));
    // No frame follows these two changes, so the end of the runtime has to save them.
    PlayerPrefs::DeleteKey("gone");
    PlayerPrefs::SetInt("late", 0);
  }
  Runtime runtime(Options());
  EXPECT_EQ(PlayerPrefs::GetInt("count"), -3);
  // The comparison is exact, so the text in the file must have enough digits to restore the same
  // float.
  EXPECT_EQ(PlayerPrefs::GetFloat("volume"), 0.1f);
  EXPECT_EQ(PlayerPrefs::GetString(difficult), difficult);
  EXPECT_FALSE(PlayerPrefs::HasKey("gone"));
  EXPECT_TRUE(PlayerPrefs::HasKey("late"));
  EXPECT_EQ(PlayerPrefs::GetInt("missing", 7), 7);
  EXPECT_EQ(PlayerPrefs::GetInt("volume", 7), 7) << "the value has another type";
  EXPECT_EQ(PlayerPrefs::GetString("count", "none"), "none");

  PlayerPrefs::DeleteAll();
  PlayerPrefs::SetInt("first", 1);
  PlayerPrefs::Save();
  EXPECT_EQ(File::ReadAllText(file), "int\tfirst\t1\n");
}

TEST_F(PreferencesTest, OtherUsersCannotReadTheFile) {
  using std::filesystem::perms;
  auto mode = [&] { return std::filesystem::status(file).permissions(); };
  {
    Runtime runtime(Options());
    PlayerPrefs::SetString("login", "secret");
    runtime.Frame(0.1f);
    EXPECT_EQ(mode(), perms::owner_read | perms::owner_write);
  }
  // Like a file of an older version.
  std::filesystem::permissions(file, perms::others_read, std::filesystem::perm_options::add);
  // Starting a run is enough to take the added right away; no preference has to change.
  Runtime runtime(Options());
  EXPECT_EQ(mode(), perms::owner_read | perms::owner_write);
}

TEST_F(PreferencesTest, CanBelongToAnotherUser) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can change the owner of a file";
  Directory::Create(file.parent_path());
  File::WriteAllText(file, "int\tcount\t1\n");
  // mkdtemp makes a folder for its owner alone, so the other user needs rights to the file and to
  // both folders above it.
  std::filesystem::permissions(file, std::filesystem::perms::all);
  std::filesystem::permissions(file.parent_path(), std::filesystem::perms::all);
  std::filesystem::permissions(folder, std::filesystem::perms::all);
  constexpr uid_t nobody = 65534;
  ASSERT_EQ(seteuid(nobody), 0);
  {
    // Declared before the runtime and so run after its end: the last save still happens as the
    // other user, and the fixture then cleans up as root.
    ScopeExit back([] { EXPECT_EQ(seteuid(0), 0); });
    Runtime runtime(Options());
    PlayerPrefs::SetInt("count", 2);
    runtime.Frame(0.1f);
    // Only the owner or root may change the permissions of a file, and the runtime must accept
    // this without a warning.
    EXPECT_EQ(LogLines().size(), 0u);
  }
  EXPECT_EQ(File::ReadAllText(file), "int\tcount\t2\n");
}

TEST_F(PreferencesTest, AreCompleteAfterACrash) {
  for (int attempt = 0; attempt < 12; ++attempt) {
    test::ChildProcess writer([&](auto& ready) {
      Runtime runtime(Options());
      // "a" and "c" get the same number with a long text between them, so a file that was only
      // half written would show. Two frames have ended before ready is called, so "a" is at least
      // 1.
      for (int i = 0;; ++i) {
        PlayerPrefs::SetInt("a", i);
        PlayerPrefs::SetString("b", std::string(300000, 'x'));
        PlayerPrefs::SetInt("c", i);
        runtime.Frame(0.1f);
        if (i == 1) ready();
      }
    });
    // Waits from 0 to 11 * 1700 = 18700 microseconds, to hit the writer at different moments of a
    // save.
    std::this_thread::sleep_for(std::chrono::microseconds(1700 * attempt));
    writer.Kill();
    Runtime runtime(Options());
    EXPECT_GT(PlayerPrefs::GetInt("a"), 0);
    // The default -1 keeps two missing values from passing as equal.
    EXPECT_EQ(PlayerPrefs::GetInt("a"), PlayerPrefs::GetInt("c", -1));
    EXPECT_EQ(PlayerPrefs::GetString("b").size(), 300000);
  }
  Runtime runtime(Options());
  PlayerPrefs::SetInt("a", -1);
  PlayerPrefs::Save();
  EXPECT_EQ(Directory::Files(file.parent_path()).size(), 2) << "the preferences and their lock";
}

TEST_F(PreferencesTest, KeepChangesOfAnotherProcess) {
  test::ChildProcess other([&](auto& ready) {
    Runtime runtime(Options());
    PlayerPrefs::SetInt("theirs", 1);
    PlayerPrefs::Save();
    // Opened only after Save, because this mode needs a lock file that exists.
    FileStream lock = File::Open(file.string() + ".lock", FileMode::Open, FileShare::None);
    ready();
    std::this_thread::sleep_for(std::chrono::seconds(60));
  });
  Runtime runtime(Options());
  // Changes the file behind the back of the runtime; the second line lacks the tab between key and
  // value.
  File::WriteAllText(file, "int\ttheirs\t2\ntext\tlogin secret\n");
  PlayerPrefs::SetInt("ours", 3);
  runtime.Frame(0.1f);  // the other process is writing, so the file is saved in a later frame
  EXPECT_EQ(File::ReadAllText(file), "int\ttheirs\t2\ntext\tlogin secret\n");
  other.Kill();
  runtime.Frame(0.1f);
  // The save merges its own change into what is on the disk now, and drops the unreadable line.
  EXPECT_EQ(File::ReadAllText(file), "int\tours\t3\nint\ttheirs\t2\n");
  EXPECT_EQ(PlayerPrefs::GetInt("theirs"), 2);
  EXPECT_EQ(LogLines().back().Type, LogType::Warning) << "the unreadable line is reported";
  EXPECT_EQ(LogLines().back().Text, "Line 2 of " + file.string() + " is unreadable and ignored");
}

TEST_F(PreferencesTest, ReportAnUnwritableFolderOnce) {
  // A file in the place of the folder makes each save fail.
  File::WriteAllText(folder / "new", "a file, no folder");
  Runtime runtime(Options());
  for (int i = 0; i < 3; ++i) {
    PlayerPrefs::SetInt("a", i);
    // The cast is needed because both branches must have the type void.
    i == 1 ? PlayerPrefs::Save() : void(runtime.Frame(0.1f));
  }
  EXPECT_EQ(PlayerPrefs::GetInt("a"), 2);
  ASSERT_EQ(LogLines().size(), 1u);
  EXPECT_EQ(LogLines()[0].Type, LogType::Warning) << "the game continues";
}
