/*
 * Checks what surrounds a download: the catalogue and its JSON form, type codes, the choice of the
 * folder, clean-up, disk space and the packer. Most tests build small catalogues and write files
 * named like bundles, so no server is needed. The packer test goes the whole way, from source
 * folders through packed files and their catalogue back to loaded sprites.
 */
#include "content/bundles/bundle_cache.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "content/bundles/asset_types.h"
#include "content/bundles/bundle_packer.h"
#include "content/bundles/bundle_urls.h"
#include "content/pictures/sprite_set.h"
#include "platform/core/assets.h"
#include "platform/core/testing.h"
#include "platform/graphics/sprite.h"
#include "platform/machine/application.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "services/application/app_platform.h"
#include "support/child_process.h"

using namespace game;

namespace {

struct BundleFiles : testing::Test {
  std::shared_ptr<BundleCatalog> CatalogueOf(int bundles) {
    auto catalogue = std::make_shared<BundleCatalog>();
    for (int i = 0; i < bundles; ++i) catalogue->AddBundle(FormatText("b{0}", i)).Size = 100;
    return catalogue;
  }
  Runtime runtime;
};

}  // namespace

TEST_F(BundleFiles, CatalogueIsUnchangedAfterWritingAndReading) {
  BundleCatalog written;
  written.AddAsset("icons", "hull.png", "Hull", ".PNG");
  written.AddAsset("maps", "harbour", "Harbour", "");
  written.AddAsset("maps", "again", "Hull", "");  // the later asset replaces the asset with the same name
  written.AddDependency("maps", "icons");
  written.AddDependency("maps", "lost");
  // The highest bit is set, so the value does not fit into a signed 32-bit number. It must survive
  // the JSON and appear in the file name as lower-case hex digits.
  written.FindBundle("icons")->Crc = 0xFEDCBA98;
  written.FindBundle("icons")->SetVersionHash({1, 2});
  written.PreloadAssets = {"Harbour"};

  BundleCatalog read;
  read.LoadJson(written.ToJson());
  EXPECT_EQ(read.Asset("Hull").Path, "again");
  EXPECT_EQ(read.BundleOf("Hull"), read.FindBundle("maps"));
  EXPECT_EQ(read.BundleOf("Nothing"), nullptr);
  EXPECT_THROW(read.Asset("Nothing"), AssetNotFoundException);
  // The dependency "lost" has no bundle in the catalogue and leaves no entry after writing and
  // reading.
  EXPECT_EQ(read.FindBundle("maps")->Dependencies, std::vector{read.FindBundle("icons")});
  EXPECT_EQ(read.FindBundle("icons")->VersionHash(), (Hash128{1, 2}));
  // The bundle "icons" keeps its own entry for Hull, although the name now leads to "maps". The
  // type is found although the extension was given in upper case.
  EXPECT_EQ(&read.FindBundle("icons")->Assets[0]->Type(), &ClassOf<Texture2D>());
  EXPECT_EQ(read.PreloadAssets, written.PreloadAssets);
  EXPECT_EQ(read.FindBundle("icons")->FileName(), "icons_fedcba98.bundle");

  const std::string text = written.ToJson();
  for (std::size_t length = 0; length < text.size() - 1; ++length) {  // truncated files are refused
    EXPECT_THROW(BundleCatalog().LoadJson(text.substr(0, length)), FormatError);
  }

  // The first two refer to entries of different catalogues, so equality and hash must not depend
  // on the address of an entry.
  BundleRef one(*read.FindBundle("icons")), same(*written.FindBundle("icons")), other(*read.FindBundle("maps"));
  EXPECT_EQ(one, same);
  EXPECT_EQ(std::hash<BundleRef>()(one), std::hash<BundleRef>()(same));
  EXPECT_NE(one, other);
}

TEST_F(BundleFiles, AssetTypesAreFoundByNumberOrExtension) {
  EXPECT_EQ(AssetTypeRegistry::CodeOf(ClassOf<Object>()), 0);
  EXPECT_EQ(AssetTypeRegistry::TryGetType(AssetTypeRegistry::CodeOf(ClassOf<Texture2D>())), &ClassOf<Texture2D>());
  EXPECT_EQ(AssetTypeRegistry::TryGetType(12345), nullptr);
  EXPECT_EQ(AssetTypeRegistry::TryGetType(1548592950)->Name, "SpriteSet");
  EXPECT_EQ(&AssetTypeRegistry::TypeForExtension(".pNg"), &ClassOf<Texture2D>());
  EXPECT_EQ(&AssetTypeRegistry::TypeForExtension(".unknown"), &ClassOf<Object>());
  AssetEntry asset;
  // An unknown code does not end in an error; the type is then taken from the extension of the
  // path.
  asset.TypeCode = 12345;
  asset.Path = "Icons/hull.png";
  EXPECT_EQ(&asset.Type(), &ClassOf<Texture2D>());
}

TEST_F(BundleFiles, EachPlatformHasItsBundleFolder) {
  EXPECT_EQ(BundleUrls::Url("http:\\\\host\\a/", "b\\c"), "http://host/a/b/c");
  const std::pair<int, const char*> folders[] = {{17, "webgl"}, {2, "windows"}, {7, "windows"}, {13, "linux"},
                                                 {0, "mac"},    {1, "mac"},     {11, "android"}};
  for (auto [platform, name] : folders) {
    ApplicationData().Platform = static_cast<RuntimePlatform>(platform);
    EXPECT_EQ(BundlePlatform::Name(), name);
  }
  ApplicationData().Platform = static_cast<RuntimePlatform>(99);
  EXPECT_THROW(BundlePlatform::Name(), Error);
  ApplicationData().Platform = RuntimePlatform::LinuxPlayer;

  const auto installed = AppPlatform::InstallFolder() / "bundle-cache/linux";
  EXPECT_EQ(BundleCache::ChooseFolder(), installed);
  EXPECT_TRUE(Directory::Files(installed).empty());  // the test file was deleted
  Directory::DeleteTree(AppPlatform::InstallFolder());
  // A plain file now takes the place of the install folder, so no subfolder can be created there
  // and the choice moves to the folder for local data.
  File::WriteAllText(AppPlatform::InstallFolder(), "in the way");
  const auto own = BundleCache::ChooseFolder();
  EXPECT_TRUE(own.string().starts_with(Application::LocalDataPath().string()));
  // Now neither place can hold a folder. The choice falls back to the installed one instead of
  // throwing.
  ApplicationData().LocalDataPath = AppPlatform::InstallFolder();
  EXPECT_EQ(BundleCache::ChooseFolder(), installed);
}

TEST_F(BundleFiles, OldFilesAreDeletedUnlessTheCatalogueHasFewBundles) {
  // Five files are written in each round. With 99 bundles nothing is deleted. With 100 the two old
  // files go and three stay: the current file, its partial download and notes.txt, which is not
  // named like a bundle.
  for (int bundles : {99, 100}) {
    auto catalogue = CatalogueOf(bundles);
    BundleCache cache(catalogue, "");
    const auto current = catalogue->Bundles[3]->FileName();
    Directory::Create(cache.Folder / "partial");
    for (const std::string& name : {current, "partial/" + current, std::string("old_00000000.bundle"),
                                    std::string("partial/old_00000000.bundle"), std::string("notes.txt")}) {
      File::WriteAllText(cache.Folder / name, "?");
    }
    std::filesystem::permissions(cache.Folder / "old_00000000.bundle", std::filesystem::perms::owner_read);
    cache.DeleteStaleFiles();
    EXPECT_EQ(Directory::Files(cache.Folder, "*", true).size(), bundles == 99 ? 5u : 3u);
    EXPECT_TRUE(File::Exists(cache.TempPath(*catalogue->Bundles[3])));  // kept, so that the download can resume
  }
}

TEST_F(BundleFiles, FilesThatAnotherGameDownloadsAreKept) {
  BundleCache cache(CatalogueOf(100), "");
  const auto lockOf = [&](std::string_view name) { return BundleCache::LockOf(cache.Folder / "partial" / name); };
  Directory::Create(cache.Folder / "partial");
  File::WriteAllText(cache.Folder / "partial/other_00000000.bundle", "half of it");
  File::WriteAllText(lockOf("left_00000000.bundle"), "");
  // The open stream plays the part of the other game: it denies sharing, so the lock counts as
  // taken until `held` is destroyed at the end of the test. The lock of "left" has no holder and
  // is deleted.
  const FileStream held = File::Open(lockOf("other_00000000.bundle"), FileMode::OpenOrCreate, FileShare::None);
  cache.DeleteStaleFiles();
  EXPECT_TRUE(File::Exists(cache.Folder / "partial/other_00000000.bundle"));
  EXPECT_TRUE(File::Exists(lockOf("other_00000000.bundle")));
  EXPECT_FALSE(File::Exists(lockOf("left_00000000.bundle")));
}

TEST_F(BundleFiles, DiskSpaceIsReservedForMissingBundles) {
  BundleCache cache(CatalogueOf(3), "");
  cache.Catalog->Bundles[0]->Size = 2'000'000'000;  // the sum does not fit into 32 bits
  cache.Catalog->Bundles[1]->Size = 2'000'000'000;
  EXPECT_EQ(cache.MissingBytes(), 4'000'000'100);
  cache.Catalog->Bundles[0]->Size = cache.Catalog->Bundles[1]->Size = 100;
  File::WriteAllText(cache.CachePath(*cache.Catalog->Bundles[0]), "?");
  // The first bundle counts as present although its file has one byte instead of 100. The size of
  // the file does not matter here, so 2 * 100 bytes are missing.
  EXPECT_EQ(cache.MissingBytes(), 200);
  EXPECT_TRUE(DiskSpaceReservation(cache));
  // The reservation was a temporary object and is gone by now; only the file written above may
  // remain.
  EXPECT_EQ(Directory::Files(cache.Folder).size(), 1u);
}

TEST(BundleDisk, AFullDiskIsDetected) {
  for (rlim_t limit : {10'000'000u, 60'000'000u}) {  // at least 50 MiB must be free
    test::ChildProcess game([=](auto&) {
      // By default, writing beyond the size limit kills the process with SIGXFSZ. When the signal
      // is ignored, the write fails with an error that the code can handle.
      std::signal(SIGXFSZ, SIG_IGN);
      rlimit sizes{limit, limit};
      // Lowers the hard limit too, which an ordinary process cannot raise again, so this must not
      // happen in the test process itself.
      setrlimit(RLIMIT_FSIZE, &sizes);
      Runtime runtime;
      BundleCache cache(std::make_shared<BundleCatalog>(), "");
      bool hasRoom = DiskSpaceReservation(cache);
      // 50 MiB are 52,428,800 bytes, so 10,000,000 must be refused and 60,000,000 accepted, even
      // though the empty catalogue needs no space. In both cases no file may remain. The exception
      // carries a wrong result out of the child.
      if (hasRoom != (limit > 52'428'800) || !Directory::Files(cache.Folder).empty()) throw std::exception();
    });
    EXPECT_TRUE(game.Finish()) << limit;
  }
}

TEST_F(BundleFiles, PackedBundlesContainTheirPictures) {
  const auto folder = Application::TemporaryPath();
  auto write = [&](const char* name, std::string_view text) {
    Directory::Create((folder / name).parent_path());
    File::WriteAllText(folder / name, text);
  };
  auto picture = New<Texture2D>(4, 2);
  picture->SetPixel(2, 1, Color::Red);
  Directory::Create(folder / "bundles/icons/arms");
  for (const char* file : {"two.png", "arms/gun.png", "arms/hull.png"})
    File::WriteAllBytes(folder / "bundles/icons" / file, picture->EncodeToPng());
  // The last field lists what the set contains: the folder "arms" gives sprites named after its
  // files, gun and hull, while 132 is the name given to the picture in two.png.
  write("bundles/icons/bundle.txt",
        "# icons\nasset Icons, SpriteSet, Sprites, arms 132 two.png\n\nasset Two.png, Texture2D, Picture, "
        "two.png");
  write("bundles/maps/bundle.txt", "needs icons\nscene Harbour");
  BundlePacker packer;
  packer.AddAll(folder / "bundles");
  packer.Write(folder / "packed", folder / "catalogue.json");

  BundleCatalog catalogue;
  catalogue.LoadJson(File::ReadAllText(folder / "catalogue.json"));
  BundleEntry& icons = *catalogue.FindBundle("icons");
  EXPECT_EQ(catalogue.BundleOf("Harbour")->Dependencies, std::vector{&icons});
  EXPECT_EQ(File::Length(folder / "packed" / icons.FileName()), icons.Size);
  auto request = AssetBundle::LoadFromFileAsync(folder / "packed" / icons.FileName(), icons.Crc);
  Directory::DeleteTree(folder / "bundles");
  runtime.Frame(0.1f);
  ASSERT_TRUE(request->AssetBundle);
  const AssetEntry& two = catalogue.Asset("Two.png");
  EXPECT_EQ(Cast<Texture2D>(*request->AssetBundle->LoadAsset(two.Path, two.Type())).Width(), 4);
  auto set = request->AssetBundle->LoadAsset("Icons", catalogue.Asset("Icons").Type());
  for (const char* name : {"hull", "gun", "132"}) {
    Ref<Sprite> sprite = Cast<SpriteSet>(*set).Find(name);
    ASSERT_TRUE(sprite) << name;
    EXPECT_EQ(sprite->Rect(), Rect(0, 0, 4, 2));
    EXPECT_EQ(sprite->Texture()->GetPixel(2, 1), Color::Red);
  }

  // The first text mixes a scene with an asset, the second starts with an unknown word; both are
  // refused.
  write("bundles/worse/bundle.txt", "scene A\nasset B, Song, Song");
  write("bundles/worst/bundle.txt", "what?");
  for (const char* name : {"worse", "worst"}) EXPECT_THROW(BundlePacker().Add(folder / "bundles" / name), FormatError);
}
