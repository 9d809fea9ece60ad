/*
 * Checks reading, writing, copying, locking and listing on the real disk. Each test fills the
 * temporary folder that the runtime of its fixture provides, and Names turns listings of it into
 * short relative names. Where the result could look right only through File itself, the tests also
 * ask the system with access, stat or std::filesystem. Locks are tested against a child process as
 * well as within one process.
 */
#include "platform/machine/files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/machine/application.h"
#include "platform/runtime/runtime.h"
#include "support/child_process.h"

using namespace platform;

namespace {

using Path = std::filesystem::path;

// Members are initialised in the order of their declaration, so the runtime must stand before the
// folder that is asked from it.
struct FilesTest : testing::Test {
  // Keeps the order of the paths, so a comparison with a list also checks how the listing is
  // sorted.
  std::vector<std::string> Names(const std::vector<Path>& paths) {
    std::vector<std::string> names;
    for (auto& path : paths) names.push_back(path.lexically_relative(folder));
    return names;
  }
  Runtime runtime;
  Path folder = Application::TemporaryPath();
};

using Strings = std::vector<std::string>;

}  // namespace

TEST_F(FilesTest, TextOfEveryEncodingIsRead) {
  using namespace std::string_literals;
  // Each pair holds the bytes of the file and the text expected from them. The bytes 3D D8 00 DE
  // are the little-endian units D83D DE00, which together make U+1F600; D83D followed by "i" is
  // half a pair and becomes one U+FFFD. The UTF-32 mark FF FE 00 00 begins like the UTF-16 mark FF
  // FE, so the longer one must be recognised first. In damaged UTF-8, each unusable byte gives its
  // own U+FFFD. The suffix s keeps the zero bytes in the string.
  const std::pair<std::string, std::string> cases[] = {
      {"plain \u00e9 \U0001F600", "plain \u00e9 \U0001F600"},
      {"\xEF\xBB\xBFmarked", "marked"},
      {"\xFF\xFEh\0i\0\x3D\xD8\x00\xDE"s, "hi\U0001F600"},
      {"\xFE\xFF\0h\xD8\x3D\0i"s, "h\uFFFDi"},
      {"\xFF\xFE\0\0h\0\0\0"s, "h"},
      {"bad \xFF\xC3( end\xE2\x82", "bad \uFFFD\uFFFD( end\uFFFD\uFFFD"},
      {"", ""},
  };
  for (auto& [bytes, text] : cases) {
    File::WriteAllText(folder / "a", bytes);
    EXPECT_EQ(File::ReadAllText(folder / "a"), text);
  }
  // A lone "\r" ends a line too, and the last line break does not add an empty line.
  File::WriteAllText(folder / "a", "one\r\ntwo\n\nfour\rfive\n");
  EXPECT_EQ(File::ReadAllLines(folder / "a"), (Strings{"one", "two", "", "four", "five"}));
}

TEST_F(FilesTest, WritingReplacesTheWholeFile) {
  File::WriteAllText(folder / "a", "old");
  File::MakeExecutable(folder / "a");
  std::filesystem::create_symlink(folder / "a", folder / "link");
  FileStream reader = File::Open(folder / "a", FileMode::Open);

  // Writing through the link must replace the file behind it, keep the link itself, and carry over
  // the right to execute.
  File::WriteAllText(folder / "link", "new!");
  std::uint8_t buffer[8];
  EXPECT_EQ(reader.Read(buffer), 3) << "the open stream still reads the old contents";
  EXPECT_EQ(File::ReadAllText(folder / "a"), "new!");
  EXPECT_EQ(access((folder / "a").c_str(), X_OK), 0);
  EXPECT_TRUE(std::filesystem::is_symlink(folder / "link"));
  EXPECT_EQ(Directory::Files(folder).size(), 2) << "no temporary file is left";
}

TEST_F(FilesTest, CopyAndMoveNeverOverwrite) {
  File::WriteAllText(folder / "a", "a");
  File::MakeExecutable(folder / "a");
  File::WriteAllText(folder / "b", "b");
  EXPECT_THROW(File::Copy(folder / "a", folder / "b"), IoError);
  EXPECT_THROW(File::Move(folder / "a", folder / "b"), IoError);
  EXPECT_EQ(File::ReadAllText(folder / "b"), "b");
  // A copy that fails must not leave an empty target behind.
  EXPECT_THROW(File::Copy(folder / "none", folder / "c"), IoError);
  EXPECT_FALSE(File::Exists(folder / "c"));

  File::Copy(folder / "a", folder / "c");
  EXPECT_EQ(access((folder / "c").c_str(), X_OK), 0);
  File::Move(folder / "c", folder / "d");
  EXPECT_EQ(Names(Directory::Files(folder)), (Strings{"a", "b", "d"}));
  File::Delete(folder / "d");
  // Deleting a file that is already gone is no error.
  File::Delete(folder / "d");
  EXPECT_FALSE(File::Exists(folder / "d"));
  EXPECT_THROW(File::Delete(folder), AccessDeniedError);
  EXPECT_THROW(File::ReadAllBytes(folder), AccessDeniedError);
}

TEST_F(FilesTest, OpenFollowsTheFileMode) {
  Path file = folder / "a";
  EXPECT_THROW(File::Open(file, FileMode::Open), IoError);
  File::Open(file, FileMode::CreateNew).Write("12345");
  EXPECT_THROW(File::Open(file, FileMode::CreateNew), IoError);
  // This mode keeps the old contents, so "ab" replaces only the first two bytes of "12345".
  File::Open(file, FileMode::OpenOrCreate).Write("ab");
  EXPECT_EQ(File::ReadAllText(file), "ab345");
  File::AppendText(file, "6");

  FileStream stream = File::Open(file, FileMode::Open);
  EXPECT_EQ(stream.Length(), 6);
  // Of the six bytes "ab3456", two remain after position 4; the next read returns 0 for the end of
  // the file.
  stream.Seek(4);
  std::uint8_t buffer[8];
  EXPECT_EQ(stream.Read(buffer), 2);
  EXPECT_EQ(buffer[1], '6');
  EXPECT_EQ(stream.Read(buffer), 0);
  // Cutting the file moves the position back from 6 to the new end.
  stream.SetLength(3);
  EXPECT_EQ(stream.Position(), 3);
  EXPECT_EQ(File::ReadAllText(file), "ab3");

  constexpr std::int64_t length = 3 << 20;
  stream.SetLength(length);
  struct stat status;
  stat(file.c_str(), &status);
  EXPECT_EQ(status.st_size, length);
  EXPECT_GE(status.st_blocks * 512, length) << "the disk space is really reserved";
  File::Open(file, FileMode::Create);
  EXPECT_EQ(File::Length(file), 0);
}

TEST_F(FilesTest, AreLockedForOtherProcesses) {
  Path file = folder / "lock";
  File::WriteAllText(file, "mine");
  // The pause keeps the lock in scope until the process is killed.
  test::ChildProcess owner([&](auto& ready) {
    FileStream lock = File::Open(file, FileMode::Open, FileShare::None);
    ready();
    pause();
  });
  EXPECT_THROW(File::Open(file, FileMode::Open), FileInUseError);
  EXPECT_THROW(File::Open(file, FileMode::Open, FileShare::None), FileInUseError);
  EXPECT_THROW(File::Open(file, FileMode::Create), FileInUseError);
  EXPECT_THROW(File::WriteAllText(file, "yours"), FileInUseError);
  // A killed process cannot unlock anything itself; the system frees the lock when the process
  // ends.
  owner.Kill();
  EXPECT_EQ(File::ReadAllText(file), "mine");

  FileStream reader = File::Open(file, FileMode::Open);
  EXPECT_THROW(File::Open(file, FileMode::Open, FileShare::None), FileInUseError);
  FileStream second = File::Open(file, FileMode::Open);
}

TEST_F(FilesTest, FoldersAreListedAndDeleted) {
  Directory::Create(folder / "b/deep");
  Directory::Create(folder / "b/deep");
  for (auto name : {"b/deep/x.txt", "b/a.txt", "c.txt", "a.yml"}) File::WriteAllText(folder / name, name);
  std::filesystem::create_directory_symlink(folder / "b", folder / "link");
  EXPECT_EQ(Names(Directory::Files(folder)), (Strings{"a.yml", "c.txt"}));
  // The search does not enter the linked folder, or "link/a.txt" would be listed as well.
  EXPECT_EQ(Names(Directory::Files(folder, "*.t?t", true)), (Strings{"b/a.txt", "b/deep/x.txt", "c.txt"}));
  EXPECT_EQ(Names(Directory::Folders(folder, "*e*", true)), (Strings{"b/deep"}));
  EXPECT_THROW(Directory::Files(folder / "none"), IoError);
  EXPECT_THROW(Directory::Create(folder / "c.txt"), IoError);

  EXPECT_THROW(Directory::DeleteEmpty(folder / "b"), IoError);
  // Removes only the link, not the contents of the folder it leads to.
  Directory::DeleteTree(folder / "link");
  EXPECT_TRUE(File::Exists(folder / "b/a.txt"));
  Directory::DeleteTree(folder / "b");
  EXPECT_EQ(Names(Directory::Folders(folder)), Strings());
}
