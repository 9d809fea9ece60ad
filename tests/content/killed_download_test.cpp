/*
 * Kills processes in the middle of a download and checks that a later run completes the bundle
 * from what is left. The server and the path of the cache folder belong to the fixture, while each
 * Play() creates a new Runtime and a new cache on that folder, like a fresh start of the game. A
 * child process calls ready() to say that it may now be killed.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "content/bundles/bundle_cache.h"
#include "content/bundles/bundle_task.h"
#include "platform/core/assets.h"
#include "platform/machine/files.h"
#include "platform/runtime/runtime.h"
#include "support/child_process.h"
#include "support/content_server.h"

using namespace game;

namespace {

/// Has one bundle, and a cache that outlives the processes that fill it.
struct KilledDownload : testing::Test {
  static constexpr int Size = 20'000;

  KilledDownload() {
    std::string text;
    // Stops between 19,960 and 19,977 characters, as a line has at most 18, so the text fits into
    // Size.
    for (int i = 0; static_cast<int>(text.size()) < Size - 40; ++i) text += FormatText("scene Harbour{0}\n", i);
    server.AddOfSize("maps", Size, text);
  }
  ~KilledDownload() override { std::filesystem::remove_all(folder); }

  /// Runs the cache like a game until `isOver` returns true. Returns false if the bundle is missing or damaged.
  template <class Over>
  bool Play(const Over& isOver) {
    Runtime runtime({.DataFolder = folder / "game_Data"});
    auto catalogue = std::make_shared<BundleCatalog>();
    catalogue->LoadJson(server.Catalogue.ToJson());
    BundleCache cache(catalogue, server.BaseUrl());
    auto request = cache.Enqueue(*catalogue->Bundles[0]);
    // Plays at most 50,000 * 0.0005 = 25 seconds of game time. A request that is unfinished by
    // then has no bundle, and the result is false.
    for (int i = 0; i < 50'000 && !isOver(cache, *request); ++i) {
      runtime.Frame(0.0005f);
      cache.Update();
      usleep(50);
    }
    return request->AssetBundle && request->AssetBundle->IsStreamedSceneAssetBundle();
  }
  bool Finish() {
    return Play([](auto&, const BundleRequest& request) { return request.IsDone; });
  }
  void Clear() { std::filesystem::remove_all(folder / "content"); }

  test::ContentServer server;
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / FormatText("killed-{0}", getpid());
};

}  // namespace

TEST_F(KilledDownload, DownloadResumesAtEveryByte) {
  for (int sent : {1, 2, 1000, 4095, 4096, 4097, 10'000, 16'384, Size - 1, Size}) {
    SCOPED_TRACE(sent);
    Clear();
    const std::size_t before = server.Requests().size();
    server.Misbehave(*server.Catalogue.Bundles[0], [=](auto& answer) { answer.StallAfter = sent; });
    {
      test::ChildProcess game([&](const std::function<void()>& ready) {
        Play([&](const BundleCache& cache, const BundleRequest& request) {
          const auto path = cache.TempPath(*request.Bundle);
          // When `sent` equals Size, the request can be done before a frame sees the full partial
          // file, so IsDone counts as well. Returning false keeps the process playing until it is
          // killed.
          if (request.IsDone || (File::Exists(path) ? File::Length(path) : 0) == sent) ready();
          return false;
        });
      });
      game.Kill();
    }
    EXPECT_TRUE(Finish());
    auto requests = server.Requests();
    if (sent < Size) {
      EXPECT_EQ(requests.back().Headers["range"], FormatText("bytes={0}-", sent));
    }
    // One request comes from the killed process and at most one from the run that finishes.
    EXPECT_LE(requests.size(), before + 2);
  }
}

TEST_F(KilledDownload, TwoGamesInOneFolderDownloadTheBundleOnce) {
  const std::size_t before = server.Requests().size();
  server.Misbehave(*server.Catalogue.Bundles[0], [](auto& answer) { answer.StallAfter = 1000; });
  test::ChildProcess other([&](const std::function<void()>& ready) {
    Play([&](const BundleCache& cache, const BundleRequest& request) {
      const auto path = cache.TempPath(*request.Bundle);
      if (File::Exists(path) && File::Length(path) == 1000) ready();
      return request.IsDone;
    });
  });
  int frames = 0;
  // Plays up to 2000 frames, one second of game time, while the other process is stuck with 1000
  // bytes received.
  Play([&](auto&, const BundleRequest& request) { return request.IsDone || ++frames > 2000; });
  EXPECT_EQ(server.Requests().size(), before + 1) << "it waits for the other one";
  other.Kill();
  EXPECT_TRUE(Finish());
}

TEST_F(KilledDownload, DownloadSurvivesAKillAtAnyTime) {
  // The fixed seed gives the same waits in each run, from 0 to 5999 microseconds. Rounds go in
  // threes: the first starts with an empty cache, the next two continue, and after the third kill
  // this process must be able to finish.
  std::mt19937 random(7);
  for (int i = 0; i < 60; ++i) {
    if (i % 3 == 0) Clear();  // otherwise, the next process continues the partial download
    test::ChildProcess game([&](const std::function<void()>& ready) {
      ready();
      Finish();
    });
    usleep(random() % 6000);
    game.Kill();
    if (i % 3 == 2) {
      ASSERT_TRUE(Finish()) << i;
    }
  }
}
