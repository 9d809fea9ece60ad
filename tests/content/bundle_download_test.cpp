/*
 * Runs bundle downloads against a local server that misbehaves on request, then checks the result,
 * the cached file and the requests that the server saw. Misbehave() queues faults, one for each
 * answer. Tests add their bundles before Open(), because the cache gets its own copy of the
 * catalogue there. The first tests enqueue downloads directly through Fetch(); later ones create
 * request entities with Ask(), so that workers, priorities and events take part too.
 */
#include "content/assets/bundle_workers.h"
#include "content_world.h"
#include "services/crypto/signature.h"

using namespace game;
using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

struct BundleDownload : ContentWorld {
  /// Runs a download task until its end.
  std::shared_ptr<BundleRequest> Fetch(std::string_view bundle) {
    auto request = Cache().Enqueue(Bundle(bundle));
    EXPECT_TRUE(Until([&] { return request->IsDone; }));
    return request;
  }
  void Forget(const std::shared_ptr<BundleRequest>& request) { request->AssetBundle->Unload(true); }
  // The part before the filler has 21 characters, so SongText(79) makes a bundle of exactly 100
  // bytes whose Song has a text of 79.
  static std::string SongText(int length) { return "asset A, Song, Song, " + std::string(length, 'x'); }
};

}  // namespace

TEST_F(BundleDownload, RetriesAfterEachKindOfFailure) {
  using Answer = test::HttpAnswer;
  // Each fault changes one answer. The texts have at least 1000 filler characters, so the cuts at
  // 700 and 900 bytes and the flipped bit in byte 500 all fall inside the filler.
  const std::pair<const char*, test::ContentServer::Fault> faults[] = {
      {"refused", [](Answer& answer) { answer = Answer::Error(404, "Not Found", "no such bundle"); }},
      {"cut-off", [](Answer& answer) { answer.CutAfter = 700; }},
      {"cut-off-before-the-first-byte", [](Answer& answer) { answer.CutAfter = 0; }},
      {"shorter-than-promised", [](Answer& answer) { answer.Body.resize(900); }},
      {"too-long", [](Answer& answer) { answer.Body += "asset B, Song, Song, more"; }},
      {"corrupted", [](Answer& answer) { answer.Body[500] ^= 1; }},
      {"late", [](Answer& answer) { answer.Delay = std::chrono::milliseconds(50); }}};
  for (auto& [name, fault] : faults)
    server.Add(name, SongText(1000 + static_cast<int>(server.Catalogue.Bundles.size())));
  Open();
  for (auto& [name, fault] : faults) {
    SCOPED_TRACE(name);
    server.Misbehave(Bundle(name), fault);
    auto request = Fetch(name);
    EXPECT_EQ(request->Error, "");
    ASSERT_TRUE(request->AssetBundle);
    EXPECT_EQ(TextIn(request->AssetBundle->LoadAsset("A", ClassOf<Song>())).size(), Bundle(name).Size - 21u);
    EXPECT_EQ(request->Progress, 1);
  }
}

TEST_F(BundleDownload, ResumesAfterABreakAtEveryByte) {
  auto& bundle = server.Add("songs", SongText(79));
  Open();
  // The bundle has 21 + 79 = 100 bytes, so the cuts run from 0 to 99. After a cut at 0 there is
  // nothing to continue and the second request has no range; after the other cuts it has one.
  for (int cut = 0; cut < bundle.Size; ++cut) {
    SCOPED_TRACE(cut);
    server.Misbehave(bundle, [=](test::HttpAnswer& answer) { answer.CutAfter = cut; });
    auto request = Fetch("songs");
    ASSERT_TRUE(request->AssetBundle);
    EXPECT_EQ(TextIn(request->AssetBundle->LoadAsset("A", ClassOf<Song>())).size(), 79u);
    EXPECT_EQ(server.Requests().back().Headers.contains("range"), cut > 0);
    Forget(request);
    Cache().DeleteCached(Bundle("songs"));
  }
}

TEST_F(BundleDownload, GivesUpAfterTheThirdFailure) {
  auto& lost = server.Add("lost", SongText(1000));
  // Three faults use up all attempts; with two, the third request would get the good answer.
  for (int i = 0; i < 3; ++i) {
    server.Misbehave(lost, [](test::HttpAnswer& answer) { answer = test::HttpAnswer::Error(500, "Broken", "?"); });
  }
  Open();
  auto request = Fetch("lost");
  EXPECT_THAT(request->Error, testing::HasSubstr("500"));
  EXPECT_FALSE(request->AssetBundle);
  EXPECT_THAT(server.Requested(), ElementsAre("lost", "lost?", "lost?"));
}

TEST_F(BundleDownload, RetriesWhenTheServerDoesNotAnswer) {
  auto& bundle = server.Add("slow", SongText(1000));
  server.Misbehave(bundle, [](test::HttpAnswer& answer) { answer.StallAfter = 400; });
  Open();
  auto request = Cache().Enqueue(Bundle("slow"));
  ASSERT_TRUE(Until([&] { return request->Progress > 0; }));
  runtime.Frame(30);
  runtime.Frame(0);
  // Even after 30 seconds without data no second request is out yet. It follows only when the
  // clock moves on after the frame of zero length.
  EXPECT_EQ(server.Requested().size(), 1u);
  runtime.Frame(0.1f);
  ASSERT_TRUE(Until([&] { return request->IsDone; }));
  EXPECT_TRUE(request->AssetBundle);
  EXPECT_EQ(server.Requests()[1].Headers["range"], "bytes=400-");
}

TEST_F(BundleDownload, DamagedFilesOfTheCacheAreReplaced) {
  server.Add("songs", SongText(1000));
  Open();
  const auto path = Cache().CachePath(Bundle("songs"));
  auto good = Fetch("songs");
  const std::string text = File::ReadAllText(path);
  Forget(good);
  std::string damaged = text;
  damaged[700] = 'y';
  // The intact file has 1021 bytes. The four versions are too short, one byte too long, of the
  // right length with one changed byte, and empty. The third can be told only by its contents.
  for (const std::string& contents : {text.substr(0, 999), text + "\n", damaged, std::string()}) {
    SCOPED_TRACE(contents.size());
    File::WriteAllText(path, contents);
    std::size_t before = server.Requested().size();
    const float start = Time::RealtimeSinceStartup();
    auto request = Fetch("songs");
    ASSERT_TRUE(request->AssetBundle);
    EXPECT_GT(Time::RealtimeSinceStartup() - start, 1);  // there were three attempts
    // All attempts together send a single request, whose answer replaces the damaged file.
    EXPECT_EQ(server.Requested().size(), before + 1);
    EXPECT_EQ(File::ReadAllText(path), text);
    Forget(request);
  }
  std::size_t before = server.Requested().size();
  Forget(Fetch("songs"));
  EXPECT_EQ(server.Requested().size(), before);
}

TEST_F(BundleDownload, AForgedFileIsRefused) {
  // Both texts have the same CRC.
  const std::string genuine = "asset A, Song, Song, plumless", forged = "asset A, Song, Song, buckeroo";
  BundleEntry& packed = server.Add("songs", genuine);
  // Set before Open(), which copies the catalogue. Both texts also have the same length, so
  // neither size nor CRC tells them apart and the forged one is caught by this hash.
  packed.Sha256 = Sha256({reinterpret_cast<const std::uint8_t*>(genuine.data()), genuine.size()});
  server.Misbehave(packed, [&](test::HttpAnswer& answer) { answer.Body = forged; });
  Open();
  const auto request = Fetch("songs");
  ASSERT_TRUE(request->AssetBundle);
  EXPECT_EQ(TextIn(request->AssetBundle->LoadAsset("A", ClassOf<Song>())), "plumless");
}

// The file is deleted between the check of the cache and the load.
TEST_F(BundleDownload, ADeletedFileIsDownloadedAgain) {
  server.Add("songs", SongText(1000));
  server.Add("others", SongText(1001));
  Open();
  Forget(Fetch("songs"));
  const auto path = Cache().CachePath(Bundle("songs"));
  File::WriteAllText(path, "short");
  auto request = Cache().Enqueue(Bundle("songs"));
  runtime.Frame(0.1f);
  File::Delete(path);
  EXPECT_TRUE(Fetch("others")->AssetBundle);
  ASSERT_TRUE(Until([&] { return request->IsDone; }));
  EXPECT_TRUE(request->AssetBundle);
}

// The scene changes while the engine opens a bundle.
TEST_F(BundleDownload, AnAbandonedLoadDoesNotBlockItsFile) {
  server.Add("songs", SongText(1000));
  Open();
  Forget(Fetch("songs"));
  // The task is made and ticked by hand, outside the queue, so that the test can stop it while it
  // loads. The file is already cached, so one Tick() is enough to get there.
  auto task = std::make_unique<BundleTask>(Cache(), std::make_shared<BundleRequest>(Bundle("songs")));
  task->Tick();
  ASSERT_EQ(task->State(), BundleTaskState::Loading);
  EXPECT_FALSE(task->CanCancel());
  // Destroys the task while the engine is still opening the file. The bundle that arrives later
  // has no owner and must be unloaded, or it would stay open and be in the way of the next
  // Fetch().
  task = nullptr;
  runtime.Frame(0.1f);
  EXPECT_EQ(LiveObjects<AssetBundle>(), 0u);
  auto request = Fetch("songs");
  EXPECT_TRUE(request->AssetBundle);
  EXPECT_EQ(server.Requested().size(), 1u);
}

TEST_F(BundleDownload, AFailedWriteEndsOnlyOneTask) {
  server.Add("songs", SongText(1000));
  server.Add("others", SongText(1001));
  Open();
  // A folder with the name of the file, so that the file cannot be written.
  Directory::Create(Cache().CachePath(Bundle("songs")));
  auto request = Fetch("songs");
  EXPECT_NE(request->Error, "");
  EXPECT_TRUE(Fetch("others")->AssetBundle);
}

TEST_F(BundleDownload, NumberOfWorkersDependsOnProcessors) {
  // The pairs fit one worker fewer than processors, kept between 1 and 4: 5 gives 4, 16 is cut to
  // 4, and 0 is raised to 1.
  const std::pair<int, int> expected[] = {{0, 1}, {1, 1}, {2, 1}, {5, 4}, {16, 4}};
  for (auto [processors, workers] : expected) EXPECT_EQ(BundleWorkerSystem::WorkersFor(processors), workers);

  Open();
  auto count = [] { return IEngine::Select<BundleWorkerSystem::WorkerNode>().size(); };
  EXPECT_EQ(count(), 4u);
  // The first target lies above the four workers of the start and the second below, so workers are
  // both added and removed, each time within one frame.
  for (int target : {6, 1}) {
    content->GetComponentOf<WorkerCountComponent>().Target = target;
    runtime.Frame(0.1f);
    EXPECT_EQ(count(), static_cast<std::size_t>(target));
  }
}

TEST_F(BundleDownload, TheAssetsOwnBundleIsLoadedLast) {
  auto& slow = server.Add("a", "asset A, Song, Song, 1");
  server.Add("b", "asset B, Song, Song, 2");
  server.Add("c", "asset C, Song, Song, 3", {"a", "b"});
  server.Misbehave(slow, [](test::HttpAnswer& answer) { answer.Delay = std::chrono::milliseconds(30); });
  Open();
  IEntity& first = Ask("C");
  IEntity& second = Ask("C");
  ASSERT_TRUE(UntilLoaded(first) && UntilLoaded(second));
  auto requested = server.Requested();
  ASSERT_EQ(requested.size(), 3u);  // each bundle once for both requests
  EXPECT_EQ(requested.back(), "c");
  // Each of the three texts has 22 characters, and 3 * 22 = 66: a bundle that serves two requests
  // is counted once.
  EXPECT_EQ(LoadedBundles::TotalSize(), 66);
  LoadedBundles::ResetStatic();
  runtime.Frame(0.1f);
  EXPECT_EQ(Object::FindLoaded<AssetBundle>().size(), 0u);
  EXPECT_FALSE(first.GetComponentOf<LoadedAssetComponent>().Asset);
}

TEST_F(BundleDownload, HigherPrioritiesAreLoadedFirst) {
  for (const char* name : {"a", "b", "c"}) {
    server.Add(name, std::string("asset ") + name + ", Song, Song, 1");
  }
  // Leaves a single worker, so that bundles are requested one after another and their order can be
  // seen. It must come before Open(), after which the workers exist.
  SystemInfo::ProcessorCount = 1;
  Open();
  IEntity& low = Ask("a", 1);
  IEntity& high = Ask("b", 5);
  IEntity& alsoHigh = Ask("c", 5);
  ASSERT_TRUE(UntilLoaded(low) && UntilLoaded(high) && UntilLoaded(alsoHigh));
  EXPECT_THAT(server.Requested(), ElementsAre("b", "c", "a"));
}

TEST_F(BundleDownload, AnUnneededDownloadIsCancelled) {
  auto& bundle = server.Add("a", SongText(1000));
  server.Misbehave(bundle, [](test::HttpAnswer& answer) { answer.StallAfter = 400; });
  Open();
  IEntity& request = Ask("A");
  ASSERT_TRUE(Until([&] { return File::Exists(Cache().TempPath(Bundle("a"))); }));
  Engine().DeleteEntity(request);
  runtime.Frame(0.1f);
  // One frame is enough to free the worker of the deleted request, so all four are idle. The
  // bundle is then no longer pending and can be asked for again.
  EXPECT_EQ(IEngine::Select<BundleWorkerSystem::IdleNode>().size(), 4u);
  EXPECT_FALSE(LoadedBundles::IsPending(Bundle("a")));
  EXPECT_TRUE(UntilLoaded(Ask("A")));
}

// Two bundles fail, but the next bundle in the queue is loaded.
TEST_F(BundleDownload, AFailureIsReportedOnceAndOtherBundlesAreLoaded) {
  for (const char* name : {"a", "b"}) {
    auto& bundle = server.Add(name, std::string("asset ") + name + ", Song, Song, 1");
    for (int i = 0; i < 3; ++i) {
      server.Misbehave(bundle, [](test::HttpAnswer& answer) { answer = test::HttpAnswer::Error(404, "Not Found"); });
    }
  }
  server.Add("c", "asset c, Song, Song, 3");
  Open();
  Ask("a");
  Ask("b");
  IEntity& good = Ask("c");
  auto failures = [&] { return std::count(events.begin(), events.end(), "BundleFetchFailedEvent"); };
  ASSERT_TRUE(Until([&] { return failures() == 2; }));
  ASSERT_TRUE(UntilLoaded(good));
  runtime.Advance(1, 0.1f);
  EXPECT_EQ(failures(), 2);
  test::ExpectErrors(2);
}

TEST_F(BundleDownload, APartialDownloadIsReportedAsInterrupted) {
  auto& bundle = server.Add("a", SongText(1000));
  for (int i = 0; i < 3; ++i) {
    server.Misbehave(bundle, [](test::HttpAnswer& answer) {
      // All three attempts end after 100 of the 1021 bytes. This outcome has an event of its own,
      // unlike the 404 answers above, which lead to BundleFetchFailedEvent.
      answer.CutAfter = 100;
      answer.KnowsRanges = false;
    });
  }
  Open();
  Ask("A");
  EXPECT_TRUE(Until([&] { return std::count(events.begin(), events.end(), "BundleFetchInterruptedEvent") == 1; }));
  test::ExpectErrors(1);
}

// The catalogue names a dependency that does not exist.
TEST_F(BundleDownload, AMissingDependencyIsIgnored) {
  server.Add("a", "asset A, Song, Song, 1");
  auto json = server.Catalogue.ToJson();
  auto at = json.find("\"DependencyNames\": []");
  ASSERT_NE(at, json.npos);
  Open();
  // The replaced text has 21 characters. Open() still used the unchanged catalogue, so it is
  // loaded again here. The unknown name becomes a null entry in Dependencies, which code that
  // walks the list has to skip.
  Cache().Catalog->LoadJson(json.replace(at, 21, "\"DependencyNames\": [\"lost\"]"));
  ASSERT_THAT(Bundle("a").Dependencies, ElementsAre(nullptr));
  EXPECT_TRUE(UntilLoaded(Ask("A")));
}
