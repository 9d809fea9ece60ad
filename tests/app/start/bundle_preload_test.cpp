/*
 * Checks the preloading of asset bundles and the clean-up of the download cache against a small
 * content server. The fixture writes a configuration to disk, loads it and offers four bundles.
 * Settings take effect through BundleCacheSettings::Apply, so a test has to call it before it
 * opens the content.
 */
#include "app/start/bundle_preload.h"

#include "content/content_world.h"
#include "model/battle/battle.h"
#include "net/downloads/bundle_cache_settings.h"
#include "platform/machine/web_cache.h"

using namespace game;
using testing::ElementsAre;

namespace {

struct PreloadNode : Node {
  Has<PreloadRequestComponent> Preload;
  Has<AssetRequestComponent> Request;
  Has<LoadPriorityComponent> Priority;
};

struct BundlePreload : ContentWorld {
  BundlePreload() {
    const auto config = Application::DataPath().parent_path() / "content/config";
    auto write = [&](std::string_view name, std::string_view text) {
      Directory::Create(config / name);
      File::WriteAllText(config / name / "config.yml", text);
    };
    write("bundlecache", "preload: true");
    write("preload", "assets: [hulls/one, hulls/two, hulls/three]");
    write("hulls/one", "asset: {reference: {name: A}}");
    write("hulls/two", "asset: {reference: {name: B}}");
    write("hulls/three", "asset: {reference: {name: C}}");
    Cast<ConfigRepository>(*Injected<IConfigProvider>()).LoadFrom(config);
    for (const char* name : {"A", "B", "C", "D"}) {
      server.Add(ToLower(name), std::string("asset ") + name + ", Song, Song, " + name);
    }
    // D is only in this list, A also in the configured one, and the server does not offer Unknown:
    // the test expects a single request for A and none for Unknown.
    server.Catalogue.PreloadAssets = {"D", "A", "Unknown"};
  }
  std::vector<std::pair<std::string, int>> Requests() {
    std::vector<std::pair<std::string, int>> found;
    for (PreloadNode& node : IEngine::NodesOfType<PreloadNode>()) {
      found.emplace_back(node.Request->Reference->Name, node.Priority->Priority);
    }
    return found;
  }
};

}  // namespace

TEST_F(BundlePreload, CacheOfOtherDownloadsIsLimited) {
  Cast<ConfigRepository>(*Injected<IConfigProvider>()).Root->GetChild("bundlecache")->Value =
      std::dynamic_pointer_cast<ConfigData>(
          Injected<IYamlService>()->Parse("maximumDiskSpace: 10\nexpirationDelay: 3600"));
  Directory::Create(WebCache::Folder());
  // The limits are 10 bytes and 3600 seconds, and each file has 5 bytes. The one of 61 minutes is
  // too old; the other three make 15 bytes, so the oldest of them, "first", goes as well.
  for (auto [name, minutes] : {std::pair("now", 0), {"late", 20}, {"first", 40}, {"expired", 61}}) {
    const auto file = WebCache::Folder() / name;
    File::WriteAllText(file, "12345");
    std::filesystem::last_write_time(file,
                                     std::filesystem::file_time_type::clock::now() - std::chrono::minutes(minutes));
  }
  BundleCacheSettings::Apply();
  EXPECT_THAT(Directory::Files(WebCache::Folder()),
              ElementsAre(WebCache::Folder() / "late", WebCache::Folder() / "now"));
  EXPECT_FALSE(BundleCacheSettings::PreloadEnabled());
}

TEST_F(BundlePreload, BundlesAreLoadedBeforeTheyAreNeeded) {
  EXPECT_EQ(ConfigAssetRequest("hulls/two")->Reference->Name, "B");
  EXPECT_THROW(ConfigAssetRequest("hulls/four"), ArgumentError);

  Open();
  EXPECT_TRUE(Requests().empty());  // the settings were not applied yet
  Engine().DeleteEntity(*content);
  BundleCacheSettings::Apply();
  Open();
  // The configured assets come first, with priorities falling from 103; D from the catalogue
  // follows with 0.
  EXPECT_THAT(Requests(),
              ElementsAre(std::pair("A", 103), std::pair("B", 102), std::pair("C", 101), std::pair("D", 0)));
  // Each bundle is a text such as "asset A, Song, Song, A", which has 22 characters.
  ASSERT_TRUE(Until([&] { return LoadedBundles::TotalSize() == 4 * 22; }));
  runtime.Advance(1, 0.1f);
  EXPECT_FALSE(Object::FindObjectOfType<Song>());
  EXPECT_TRUE(Object::FindLoaded<Song>().empty());  // the bundles are loaded, but not their assets
  EXPECT_TRUE(content->HasComponentOf<PreloadingComponent>());

  Engine().CreateEntity("battle").AddComponentOf<BattleComponent>();
  // No frame has run since the battle was created: the requests go at once, the marker on the
  // content with the next frame.
  EXPECT_TRUE(Requests().empty());
  runtime.Frame(0.1f);
  EXPECT_FALSE(content->HasComponentOf<PreloadingComponent>());
  EXPECT_TRUE(UntilLoaded(Ask("A")));
}
