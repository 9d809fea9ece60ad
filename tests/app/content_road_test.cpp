// Tests what a player sees while bundles are downloaded, and when the download fails.

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "app/scenes/error_reporter.h"
#include "content/assets/asset_request.h"
#include "content/bundles/bundle_cache.h"
#include "content/bundles/load_progress.h"
#include "framework/scene/entity_behaviour.h"
#include "support/expected_errors.h"

namespace game {
namespace {

struct ContentRoad : testing::Test {
  test::PracticeMachine machine;
  test::GameRun run{machine};
};

TEST_F(ContentRoad, LoadingScreenClosesWhenTheVehicleIsOnTheMap) {
  SelfDrive::PressesPlay() = true;
  ASSERT_TRUE(run.Until([&] { return run.Shown("LoadingScreen/Loading/Progress") != nullptr; }));
  EXPECT_EQ(run.TextOf("LoadingScreen/Caption"), "Loading the battle");
  EXPECT_EQ(run.TextOf("Loading/Title") + ": " + run.TextOf("Loading/Body"), "PRACTICE GROUND: Walls give cover.");
  IEntity& screen = *Object::FindObjectOfType<LoadingScreenComponent>()->GetComponent<EntityBehaviour>()->Entity;
  BundleEntry& map = *BundleCache::Instance()->Catalog->BundleOf("PracticeMap");
  EXPECT_TRUE(screen.GetComponentOf<BundleLoadProgress>().Progress.Contains(map));
  run.Frame();  // starts the panel of the screen
  // An empty set of bundles has nothing left to load and must show as complete, not as 0%.
  screen.GetComponentOf<LoadingScreenComponent>().Show(std::make_shared<BundleLoadProgress>(OrderedSet<BundleRef>()));
  EXPECT_EQ(run.TextOf("Progress/Percent"), "100%");

  ASSERT_TRUE(run.Until([&] { return run.Shown("Hud") != nullptr; }));
  EXPECT_TRUE(run.Until([&] { return !run.Shown("LoadingScreen"); }, 300))
      << "the loading screen closes when the vehicle appears";
}

TEST_F(ContentRoad, MissingBundleOpensTheErrorScene) {
  ASSERT_TRUE(run.Until([&] { return run.Shown("Home/Play") != nullptr; }));
  BundleCatalog& catalogue = *BundleCache::Instance()->Catalog;
  // The bundle is known only from this entry in the catalogue, so loading its asset has to end in
  // an error.
  catalogue.AddAsset("lost", "Lost", "Lost", "").Bundle->Size = 10;
  AssetReference::Load(std::make_shared<AssetReference>("Lost"));
  // Announced before the wait, because the errors are raised while the game runs.
  test::ExpectErrors(2);
  // The comma discards the result of usleep. Each poll gives up half a millisecond of real time,
  // which does not depend on the game's clock.
  ASSERT_TRUE(run.Until([] { return usleep(500), ErrorReporter::Shown(); }));
  EXPECT_EQ(ErrorRecord::Current()->Title, "No connection");
}

TEST_F(ContentRoad, ErrorSceneReportsAFullDisk) {
  rlimit usual{};
  getrlimit(RLIMIT_FSIZE, &usual);
  // Going over the file size limit raises SIGXFSZ, which ends the process by default. When it is
  // ignored, the write fails with an error that the game can report.
  const auto usualAnswer = std::signal(SIGXFSZ, SIG_IGN);
  // Limit and signal apply to the whole process, so they are put back even if the test fails, the
  // limit first.
  ScopeExit restore([&] {
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, usualAnswer);
  });
  // Only the soft limit is lowered, to 10,000,000 bytes per file. The hard limit stays, otherwise
  // the old value could not be restored.
  const rlimit small{10'000'000, usual.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  test::ExpectErrors(2);
  EXPECT_TRUE(run.Until([&] { return run.TextOf("Error/Window/Title") == "The disk is full"; }, 300));
  run.Look("disk");
}

}  // namespace
}  // namespace game
