/*
 * Packs and extracts archives and compares the target folder with what it should hold. The fixture
 * puts a file target/old in place, which an archive may replace only if it is accepted as a whole.
 * Archives to be refused are built by hand with Tar and Gzip, and each must leave the target's
 * files as they were. All turns a folder into one text for the comparison.
 */
#include "services/files/archive.h"

#include "services/files/archive_reader.h"
#include "services/files/tar_files.h"

using namespace game;

namespace {

class Archive : public ServicesTest {
 protected:
  Archive() { Write("target/old", "old"); }
  std::string All(const Path& name) {  // returns "path=contents ..."
    std::string text;
    for (const Path& path : Directory::Files(folder / name, "*", true)) {
      text += path.lexically_relative(folder / name).string() + "=" + File::ReadAllText(path) + " ";
    }
    return text;
  }
};

}  // namespace

TEST_F(Archive, ExtractRestoresThePackedFiles) {
  std::string large(1'000'000, 'x');
  Write("source/old", "new");
  Write("source/a/b/large", large);
  Write("source/größe.txt", "ten");
  Write("source/a/skipped", "");
  // The archive is created inside the folder that it packs, and the expected result shows that it
  // does not contain itself.
  ArchiveUtil::Pack(folder / "source", folder / "source/all.tar.gz", ArchiveCompression::Gzip,
                    [](const Path& path) { return path.filename() != "skipped"; });
  ArchiveUtil::Extract(folder / "source/all.tar.gz", folder / "target");
  EXPECT_EQ(All("target"), "a/b/large=" + large + " größe.txt=ten old=new ");
  EXPECT_THROW(ArchiveUtil::Pack(folder / "source", folder / "x", ArchiveCompression(7)), NotSupportedError);
}

TEST_F(Archive, WritesNothingOutsideItsFolder) {
  Write("outside/file", "safe");
  std::filesystem::create_symlink(folder / "outside", folder / "target/door");
  const std::vector<Entry> cases[] = {
      {{"../outside/file", "x"}},
      {{"a/../../outside/file", "x"}},
      {{"/../outside/file", "x"}},
      {{"door/file", "x"}},
      {{"link", "", '2', "../outside"}, {"link/file", "x"}},
      {{"hard", "", '1', "../outside/file"}, {"hard", "x"}},
      {{"..", "x"}},
      {{".", "x"}},
  };
  for (auto entries : cases) {
    std::string name = entries[0].Name;
    // Read before the next line moves this entry to second place. Plain files, type '0', and
    // links, types '1' and '2', are refused with different messages.
    const std::string reason = entries[0].Type == '0' ? "outside its folder: " : "has a link";
    // A valid entry comes first, so an extraction that wrote as it went would have changed
    // target/old before meeting the bad one.
    entries.insert(entries.begin(), {"old", "new"});
    EXPECT_THAT([&] { ArchiveUtil::Extract(Gzip(Tar(entries)), folder / "target"); },
                testing::ThrowsMessage<ArchiveException>(testing::HasSubstr(reason)))
        << name;
    EXPECT_EQ(All("outside"), "file=safe ") << name;
    EXPECT_EQ(File::ReadAllText(folder / "target/old"), "old") << name;
  }
  // Dots that stay inside and leading slashes are accepted: ./a/../b becomes b, and //d/e becomes
  // d/e below the target.
  ArchiveUtil::Extract(Gzip(Tar({{"./a/../b", "fine"}, {"c/", "", '5'}, {"//d/e", "rooted"}})), folder / "target");
  EXPECT_EQ(All("target"), "b=fine d/e=rooted old=old ");
}

TEST_F(Archive, ADamagedArchiveChangesNoFile) {
  std::string tar = Tar({{"old", "new"}, {"b", std::string(2000, 'b')}});
  auto whole = Gzip(tar);
  auto flipped = whole;
  flipped[700] ^= 1;  // inside the contents, where only the checksum detects the change
  // Damaged contents, data that is not gzip, gzip without a tar archive, and a tar archive cut at
  // byte 1700, inside the contents of b, which begin at 1536.
  std::vector<std::vector<std::uint8_t>> cases{
      flipped, {}, {1, 2, 3}, Gzip("no tar archive"), Gzip(tar.substr(0, 1700)), {tar.begin(), tar.end()}};
  for (std::size_t length : {11, 600, 2000}) cases.emplace_back(whole.begin(), whole.begin() + length);
  cases.emplace_back(whole.begin(), whole.end() - 1);
  for (auto& bytes : cases) {
    EXPECT_THROW(ArchiveUtil::Extract(bytes, folder / "target"), ArchiveException) << &bytes - cases.data();
    EXPECT_EQ(All("target"), "old=old ") << &bytes - cases.data();
  }
  EXPECT_TRUE(Directory::Folders(folder / "target").empty());
  ArchiveUtil::Extract(whole, folder / "target");
  EXPECT_EQ(File::ReadAllText(folder / "target/old"), "new");
}

TEST_F(Archive, MayHaveSeveralMembersAndZerosAtItsEnd) {
  const std::string tar = Tar({{"old", "new"}, {"b", std::string(2000, 'b')}});
  // Byte 700 lies in the padding after "new", so the archive goes on in the second member; reading
  // one member alone would lose b.
  auto file = Gzip(tar.substr(0, 700)), second = Gzip(tar.substr(700));
  file.insert(file.end(), second.begin(), second.end());
  file.resize(file.size() + 5000);
  ArchiveUtil::Extract(file, folder / "target");
  EXPECT_EQ(All("target"), "b=" + std::string(2000, 'b') + " old=new ");
  file[500] ^= 1;  // in the first member
  // The constructor alone throws, so the checksum is tested before an entry is read.
  EXPECT_THROW(ArchiveReader{file}, ArchiveException);
}
