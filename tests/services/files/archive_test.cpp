#include "services/files/archive.h"

#include "platform/core/checksum.h"
#include "services/config/config_folder.h"
#include "services/services_test.h"

using namespace game;

namespace {

struct Entry {
  std::string Name, Body;
  char Type = '0';  // 1 hard link, 2 link, 5 folder
  std::string LinksTo = {};
};

/// A tar archive written by hand, with whatever names an attacker likes.
std::string Tar(const std::vector<Entry>& entries) {
  std::string tar;
  for (const Entry& entry : entries) {
    std::string head(512, '\0');
    auto put = [&](std::size_t at, const std::string& text) { head.replace(at, text.size(), text); };
    char size[12];
    std::snprintf(size, sizeof size, "%011zo", entry.Body.size());
    put(0, entry.Name);
    put(100, "0000644");
    put(124, size);
    put(136, "00000000000");
    put(148, "        ");
    put(156, std::string(1, entry.Type));
    put(157, entry.LinksTo);
    put(257, std::string("ustar\00000", 8));
    unsigned sum = 0;
    for (unsigned char c : head) sum += c;
    char text[8];
    std::snprintf(text, sizeof text, "%06o", sum);
    put(148, std::string(text, 7));
    tar += head + entry.Body + std::string((512 - entry.Body.size() % 512) % 512, '\0');
  }
  return tar + std::string(1024, '\0');
}

/// A gzip file that stores its contents as they are.
std::vector<std::uint8_t> Gzip(const std::string& text) {
  std::vector<std::uint8_t> file{0x1f, 0x8b, 8, 0, 0, 0, 0, 0, 0, 3, 1};
  auto put = [&](std::uint32_t number, int bytes) {
    for (int i = 0; i < bytes; ++i) file.push_back(static_cast<std::uint8_t>(number >> 8 * i));
  };
  put(text.size(), 2);
  put(~text.size(), 2);
  file.insert(file.end(), text.begin(), text.end());
  put(Crc32(std::span(reinterpret_cast<const std::uint8_t*>(text.data()), text.size())), 4);
  put(text.size(), 4);
  return file;
}

class Archive : public ServicesTest {
 protected:
  Archive() { Write("target/old", "old"); }
  std::string All(const Path& name) {  // "path=contents ..."
    std::string text;
    for (const Path& path : Directory::Files(folder / name, "*", true)) {
      text += path.lexically_relative(folder / name).string() + "=" + File::ReadAllText(path) + " ";
    }
    return text;
  }
};

}  // namespace

TEST_F(Archive, GivesBackWhatWasPacked) {
  std::string large(1'000'000, 'x');
  Write("source/old", "new");
  Write("source/a/b/large", large);
  Write("source/a/skipped", "");
  ArchiveUtil::Pack(folder / "source", folder / "source/all.tar.gz", ArchiveCompression::Gzip,
                    [](const Path& path) { return path.filename() != "skipped"; });
  ArchiveUtil::Extract(folder / "source/all.tar.gz", folder / "target");
  EXPECT_EQ(All("target"), "a/b/large=" + large + " old=new ");
  EXPECT_THROW(ArchiveUtil::Pack(folder / "source", folder / "x", ArchiveCompression(7)), NotSupportedError);
}

TEST_F(Archive, WritesNothingOutsideItsFolder) {
  Write("outside/file", "safe");
  std::filesystem::create_symlink(folder / "outside", folder / "target/door");
  const std::vector<Entry> cases[] = {
      {{"../outside/file", "x"}},
      {{"a/../../outside/file", "x"}},
      {{(folder / "outside/file").string(), "x"}},
      {{"door/file", "x"}},
      {{"link", "", '2', "../outside"}, {"link/file", "x"}},
      {{"hard", "", '1', "../outside/file"}, {"hard", "x"}},
      {{"..", "x"}},
      {{".", "x"}},
  };
  for (auto entries : cases) {
    std::string name = entries[0].Name;
    entries.insert(entries.begin(), {"old", "new"});
    EXPECT_THROW(ArchiveUtil::Extract(Gzip(Tar(entries)), folder / "target"), ArchiveException) << name;
    EXPECT_EQ(All("outside"), "file=safe ") << name;
    EXPECT_EQ(File::ReadAllText(folder / "target/old"), "old") << name;
  }
  ArchiveUtil::Extract(Gzip(Tar({{"./a/../b", "fine"}, {"c/", "", '5'}})), folder / "target");
  EXPECT_EQ(All("target"), "b=fine old=old ");
}

TEST_F(Archive, ADamagedOneLeavesTheOldState) {
  std::string tar = Tar({{"old", "new"}, {"b", std::string(2000, 'b')}});
  auto whole = Gzip(tar);
  auto flipped = whole;
  flipped[700] ^= 1;  // in the contents, where only the checksum tells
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
  auto file = Gzip(tar.substr(0, 700)), second = Gzip(tar.substr(700));
  file.insert(file.end(), second.begin(), second.end());
  file.resize(file.size() + 5000);
  ArchiveUtil::Extract(file, folder / "target");
  EXPECT_EQ(All("target"), "b=" + std::string(2000, 'b') + " old=new ");
  file[500] ^= 1;  // in the first member
  EXPECT_THROW(ArchiveReader{file}, ArchiveException);
}

TEST_F(Archive, WithStrayBytesInItsHeaderIsRefused) {
  std::string tar = Tar({{"a", "text"}});
  tar.replace(257, 8, std::string("ustar  ", 8));  // the format that may have gaps in a file, described from 386 on
  tar[483] = '2';
  unsigned sum = 0;
  for (std::size_t i = 0; i < 512; ++i) sum += i >= 148 && i < 156 ? ' ' : static_cast<unsigned char>(tar[i]);
  std::snprintf(&tar[148], 8, "%06o", sum);
  EXPECT_THROW(
      {
        ArchiveReader archive(Gzip(tar));
        while (archive.Next()) archive.ReadText();
      },
      ArchiveException);
}

TEST_F(Archive, AConfigurationHasLimits) {
  std::string deep, aliases = "a: &a " + std::string(100'000, 'x') + "\nb: [";
  for (int i = 0; i < 70; ++i) deep += "a/";
  for (int i = 0; i < 20'000; ++i) aliases += "*a,";
  const std::string large = "a: " + std::string(2'500'000, 'x');
  const std::vector<std::pair<std::string, std::string>> cases[] = {{{"a/c.yml", "a: 1"}},
                                                                    {{deep + "c.yml", "a: 1"}},
                                                                    {{"a/c.yml", aliases + "]"}},
                                                                    {{"a/c.yml", large}, {"b/c.yml", large}}};
  for (auto& files : cases) {
    const Path source = folder / "source", packed = folder / "packed.tar.gz";
    Directory::DeleteTree(source);
    for (auto& [name, text] : files) Write(source / name, text);
    ArchiveUtil::Pack(source, packed, ArchiveCompression::Gzip);
    auto load = [&] { return ArchiveEntryUtil::LoadTree(File::ReadAllBytes(packed), AcceptAllConfigFilter::Instance); };
    if (&files == cases) {
      EXPECT_TRUE(load()->GetChild("a"));
    } else {
      EXPECT_THROW(load(), Error) << files[0].first;
    }
  }
}

TEST_F(Archive, AConfigurationUnpacksToALimitedSize) {
  Write(folder / "source/zeros.bin", std::string(70 << 20, '\0'));
  ArchiveUtil::Pack(folder / "source", folder / "packed.tar.gz", ArchiveCompression::Gzip);
  const auto packed = File::ReadAllBytes(folder / "packed.tar.gz");
  EXPECT_THROW(ArchiveEntryUtil::LoadTree(packed, ConfigFileFilter()), ArchiveException);
  ArchiveReader update(packed);
  EXPECT_TRUE(update.Next());
}

TEST_F(Archive, KeysHaveFolders) {
  EXPECT_EQ(ArchiveEntryUtil::StripPrefix("./a/b"), "a/b");
  EXPECT_EQ(ArchiveEntryUtil::StripPrefix(".a"), ".a");
  EXPECT_EQ(ArchiveEntryUtil::EntryFolder("/a/b/c.yml"), "a/b");
  EXPECT_EQ(ArchiveEntryUtil::EntryFolder("c.yml"), "");
}
