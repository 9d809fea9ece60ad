/*
 * Checks how the progress of bundle downloads is measured and shown on a loading screen. The first
 * test uses BundleLoadProgress alone. The others rely on the system that the fixture registers
 * before Open(): they ask for an asset, show a screen entity and let the game's clock run until
 * the entity is marked as ready or a stall is logged.
 */
#include "content/bundles/load_progress.h"

#include "content/bundles/load_progress_system.h"
#include "content/content_world.h"

using namespace game;
using testing::ElementsAre;

namespace {

struct LoadProgress : ContentWorld {
  LoadProgress() { Injected<IEngineService>()->RegisterSystem<BundleLoadProgressSystem>(); }

  IEntity& ShowScreen() {
    screen = GameObject::Create("screen")->AddComponent<LoadingScreenComponent>();
    IEntity& entity = Engine().CreateEntity("screen");
    entity.AddComponent(screen);
    return entity;
  }
  Ref<LoadingScreenComponent> screen;
};

}  // namespace

TEST_F(LoadProgress, LoadedShareIsMeasuredInBytes) {
  constexpr int mega = 1 << 20;
  BundleCatalog catalogue;
  OrderedSet<BundleRef> bundles;
  for (int size : {10, 20, 30}) {
    BundleEntry& bundle = catalogue.AddBundle(std::to_string(size));
    bundle.Size = size * mega;
    bundle.IsCached = size == 10;
    bundles.Add(bundle);
  }
  BundleRef twenty = *catalogue.Bundles[1], ten = *catalogue.Bundles[0];
  BundleLoadProgress progress(bundles);
  EXPECT_EQ(progress.TotalBytes, 62'914'560);
  EXPECT_EQ(progress.UncachedMegabytes, 50);
  // Half of 20 MiB is 10,485,760 bytes. Once the 10 MiB bundle is loaded, 10 + 10 of 60 MiB give a
  // share of one third. The cached bundle has no entry in UncachedProgress.
  progress.SetFraction(twenty, 0.5f);
  EXPECT_EQ(progress.Progress.At(twenty), 10'485'760);
  EXPECT_EQ(progress.UncachedProgress.At(twenty), 10'485'760);
  progress.MarkLoaded(ten);
  EXPECT_FALSE(progress.UncachedProgress.Contains(ten));
  EXPECT_FLOAT_EQ(progress.LoadedShare(), 20.0f / 60);
  // Bundles that are no longer tracked do not count as missing, so the loaded one alone makes the
  // progress complete.
  progress.Untrack(twenty);
  progress.Untrack(*catalogue.Bundles[2]);
  EXPECT_TRUE(progress.IsComplete());
}

TEST_F(LoadProgress, LoadingScreenShowsTheProgressOfBundles) {
  server.AddOfSize("a", 1000, "asset A, Song, Song, 1");
  server.AddOfSize("b", 3000, "asset B, Song, Song, 2", {"a"});
  Open();
  Ask("B");
  IEntity& entity = ShowScreen();
  std::vector<float> shares;
  screen->ProgressChanged.AddListener([&](const BundleLoadProgress& progress) {
    // Only changes are recorded; the list must rise without a step back and end at 1.
    if (shares.empty() || shares.back() != progress.LoadedShare()) shares.push_back(progress.LoadedShare());
  });
  ASSERT_TRUE(Until([&] { return entity.HasComponentOf<BundlesReadyComponent>(); }));
  EXPECT_EQ(shares.back(), 1);
  EXPECT_TRUE(std::is_sorted(shares.begin(), shares.end()));

  ASSERT_TRUE(Until([&] { return !ShowScreen().HasComponentOf<BundlesReadyComponent>(); }));  // no bundle is missing
  runtime.Advance(0.5f, 0.1f);
  EXPECT_TRUE(screen->Shown->IsComplete());
}

TEST_F(LoadProgress, AStallIsLogged) {
  auto& bundle = server.AddOfSize("a", 1000, "asset A, Song, Song, 1");
  for (int i = 0; i < 20; ++i) server.Misbehave(bundle, [](test::HttpAnswer& answer) { answer.StallAfter = 0; });
  Open();
  IEntity& request = Ask("A");
  IEntity& entity = ShowScreen();
  auto dumps = [] {
    return std::count_if(WrittenLines().begin(), WrittenLines().end(),
                         [](auto& line) { return line.starts_with("No progress"); });
  };
  runtime.Advance(1, 0.5f);
  test::ExpectErrors(1);  // the download fails in the end
  // The clock then stands at 1 + 119 = 120 seconds without a report. The first one is there by
  // 122, no other follows until 232, and the second is there by 252. The 20 queued stalls outlast
  // the attempts of the download.
  runtime.Advance(119, 0.5f);
  EXPECT_EQ(dumps(), 0);
  runtime.Advance(2, 0.5f);
  EXPECT_EQ(dumps(), 1);
  EXPECT_THAT(WrittenLines(), testing::Contains(bundle.FileName()));
  runtime.Advance(110, 0.5f);
  EXPECT_EQ(dumps(), 1);
  runtime.Advance(20, 0.5f);
  EXPECT_EQ(dumps(), 2);

  Engine().DeleteEntity(request);  // no request needs the bundle any more
  runtime.Advance(1, 0.5f);
  // The screen is ready because the bundle is no longer needed, not because it was loaded.
  EXPECT_TRUE(entity.HasComponentOf<BundlesReadyComponent>());
  EXPECT_FALSE(LoadedBundles::IsLoaded(Bundle("a")));
}
