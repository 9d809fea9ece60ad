/*
 * Packs folders into compressed archives, loads them as configuration trees and checks the limits
 * that stop oversized ones. The limits concern the unpacked size, the depth of folders and the
 * expansion of repeated values. The last test covers how entry names become folders of the tree.
 */
#include "services/files/archive_config.h"

#include "services/config/config_folder.h"
#include "services/files/archive.h"
#include "services/files/archive_reader.h"
#include "services/services_test.h"

using namespace game;

using ArchiveConfig = ServicesTest;

TEST_F(ArchiveConfig, LargeOrDeepArchivesAreRefused) {
  std::string deep, aliases = "a: &a " + std::string(100'000, 'x') + "\nb: [";
  for (int i = 0; i < 70; ++i) deep += "a/";
  // 20'000 aliases of a text of 100'000 characters would expand to 2'000'000'000 characters.
  for (int i = 0; i < 20'000; ++i) aliases += "*a,";
  const std::string large = "a: " + std::string(2'500'000, 'x');
  const std::vector<std::pair<std::string, std::string>> cases[] = {{{"a/c.yml", "a: 1"}},
                                                                    {{deep + "c.yml", "a: 1"}},
                                                                    {{"a/c.yml", aliases + "]"}},
                                                                    {{"a/c.yml", large}, {"b/c.yml", large}}};
  for (auto& files : cases) {
    const Path source = folder / "source", packed = folder / "packed.tar.gz";
    // Removes the files of the previous case, which would otherwise be packed again.
    Directory::DeleteTree(source);
    for (auto& [name, text] : files) Write(source / name, text);
    ArchiveUtil::Pack(source, packed, ArchiveCompression::Gzip);
    auto load = [&] { return ArchiveEntryUtil::LoadTree(File::ReadAllBytes(packed), AcceptAllConfigFilter::Instance); };
    // Compares addresses to spot the first case, the one that must load; this works because files
    // is a reference into the array.
    if (&files == cases) {
      EXPECT_TRUE(load()->GetChild("a"));
    } else {
      EXPECT_THROW(load(), Error) << files[0].first;
    }
  }
}

TEST_F(ArchiveConfig, ArchivesThatUnpackToTooMuchAreRefused) {
  // 70 MiB of zeros pack into a small file. LoadTree refuses it although the entry is no YAML
  // file, while the plain reader below still reaches the entry.
  Write(folder / "source/zeros.bin", std::string(70 << 20, '\0'));
  ArchiveUtil::Pack(folder / "source", folder / "packed.tar.gz", ArchiveCompression::Gzip);
  const auto packed = File::ReadAllBytes(folder / "packed.tar.gz");
  EXPECT_THROW(ArchiveEntryUtil::LoadTree(packed, ConfigFileFilter()), ArchiveException);
  ArchiveReader update(packed);
  EXPECT_TRUE(update.Next());
}

TEST_F(ArchiveConfig, FoldersAreTakenFromEntryNames) {
  EXPECT_EQ(ArchiveEntryUtil::StripPrefix("./a/b"), "a/b");
  EXPECT_EQ(ArchiveEntryUtil::StripPrefix(".a"), ".a");
  EXPECT_EQ(ArchiveEntryUtil::EntryFolder("/a/b/c.yml"), "a/b");
  EXPECT_EQ(ArchiveEntryUtil::EntryFolder("c.yml"), "");
}
