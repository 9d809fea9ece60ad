/*
 * Plays the developer tools through a running game with simulated keys and clicks, and checks what
 * appears on the screen, on the practice server or on disk. The tests build a PracticeMachine
 * first and a GameRun on top of it, then wait with Until for a node to exist before they press
 * anything. Time passes only when the run is told to advance, so a key press is followed by Run or
 * Until before its effect is checked. The battle test gets its result from the server side, where
 * ReportDesk stores the report that the client sends.
 */
#include <gmock/gmock.h>

#include "app/autopilot/self_drive.h"
#include "app/game_run.h"
#include "app/scenes/scene_loader.h"
#include "app/start/game_scene_setup.h"
#include "battle/hud/hud_nodes.h"
#include "battle/input/input_bindings.h"
#include "battle/world/battle_progress.h"
#include "devtools/console/dev_console.h"
#include "devtools/performance/performance_report.h"
#include "devtools/studio/studio_controller.h"
#include "model/user/current_user.h"
#include "model/user/user_components.h"
#include "platform/graphics/image_file.h"
#include "platform/machine/files.h"
#include "platform/machine/testing.h"
#include "practice/practice_desk.h"
#include "services/application/app_platform.h"

namespace game {
namespace {

struct UserNode : Node {
  Has<CurrentUserComponent> IsCurrent;
  Has<PrimaryBalanceComponent> Money;
};

// Takes the client's report on the practice server and keeps it in a static field, so a test can
// read it without holding the desk object.
struct ReportDesk : PracticeDesk {
  explicit ReportDesk(PracticePlayer& player) : PracticeDesk(player) {
    Answer<PerformanceReportEvent>([](auto& event, auto&) { Received = event.Report; });
  }
  // Stays empty until a report arrives, which is the condition the battle test waits for. A
  // further report replaces the one before.
  static inline PerRun<std::optional<PerformanceReport>> Received;
};
PRACTICE_DESK(500, ReportDesk);

// IsRunning comes first because the nodes can only be selected once there is an engine. As a plain
// function, this can be handed to Until by its address.
template <class N>
bool IsThere() {
  return EngineState::IsRunning() && !IEngine::Select<N>().empty();
}

TEST(DevToolsRoad, ConsoleChangesTheBalanceAndReportsTypingErrors) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  ASSERT_TRUE(run.Until(&IsThere<UserNode>));
  EXPECT_TRUE(GameSceneSetup::MessageStyle->has_value());
  // Looks the node up again on each call, so it returns the current balance and not the one from
  // the start.
  const auto money = [] { return IEngine::NodesOfType<UserNode>()[0].Money->Amount; };
  const std::int64_t before = money();
  run.Run(0.5f);
  Tap(KeyCode::BackQuote);
  run.Run(0.5f);
  EXPECT_TRUE(InputBindings::Blocked());

  Type("money.add Primary lots\r");
  run.Run(0.1f);
  EXPECT_THAT(DevConsole::Output(), testing::Contains(testing::HasSubstr("invalid argument \"lots\"")));
  // The three tabs complete "mo", "a" and "Pr", so the echoed line has to read "money.add Primary
  // 250" although far less was typed.
  Type("mo\ta\t Pr\t 250\r");
  EXPECT_TRUE(run.Until([&] { return money() == before + 250; }, 300));
  EXPECT_THAT(DevConsole::Output(), testing::Contains("> money.add Primary 250"));

  Tap(KeyCode::BackQuote);
  run.Run(0.1f);
  EXPECT_FALSE(InputBindings::Blocked());
}

TEST(DevToolsRoad, MenuBarDoesNotCoverTheConsoleButton) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  ASSERT_TRUE(run.Until(&IsThere<UserNode>));
  run.Click("Bar/Garage");
  run.Run(0.5f);
  ASSERT_TRUE(run.Shown("Bar/Back"));
  // Corner 0 is the lower left one. It must lie at least 5% of the screen width from the left
  // edge; on a screen 1000 wide that is 50, and 0.01 is allowed for rounding.
  EXPECT_GE(run.Shown("Bar/Back")->GetComponent<RectTransform>()->GetWorldCorners()[0].X + 0.01f,
            0.05f * static_cast<float>(Screen::Width()));
  run.Click("Bar/Back");
  EXPECT_FALSE(DevConsole::IsOpen());
}

TEST(DevToolsRoad, ServerGetsAPerformanceReportOfTheBattle) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  // Set before the wait, because no click in this test starts the battle.
  SelfDrive::PressesPlay() = true;
  ASSERT_TRUE(run.Until(&IsThere<HudNodes::OwnVehicle>));
  const std::optional<PerformanceReport>& report = ReportDesk::Received;
  // A normal frame takes 80.5 ms, which the report gives as 80. Frame 150 takes 250 ms and is the
  // one slow frame expected below. It comes after about 12 seconds of even frames.
  for (int i = 0; i < 160; ++i) run.Frame(i == 150 ? 0.25f : 0.0805f);

  IEngine::NodesOfType<HudNodes::Battle>()[0].Entity->AddComponentOf<OutcomeRecord>();
  ASSERT_TRUE(run.Until([&] { return report.has_value(); }, 100));
  EXPECT_EQ(report->SourceText, PracticeAccess::DefaultLogin);
  EXPECT_EQ(report->ConfigName, "PracticeMap");
  EXPECT_EQ(std::tuple(report->FrameTimeMode, report->FrameTimeMinWindow, report->SlowFrames), std::tuple(80, 80, 1))
      << "the frames of the warm-up do not count";
  EXPECT_EQ(report->TopCategory, 6);
  EXPECT_GT(report->LatencyMean, 0);
  EXPECT_EQ(report->GpuName, "Headless");
}

// A missing folder counts as no screenshots, so this can be called before the first one has been
// saved.
std::vector<std::filesystem::path> Screenshots() {
  const std::filesystem::path folder = AppPlatform::InstallDirectory() / StudioController::ScreenshotFolder;
  return Directory::Exists(folder) ? Directory::Files(folder) : std::vector<std::filesystem::path>();
}

TEST(DevToolsRoad, ConsoleWorksInThePaintStudio) {
  // Declared before the machine and the run, so it is destroyed after both and the reset happens
  // when the game is gone.
  ScopeExit endServices(&SceneLoader::ResetStatics);  // done by the boot object, which the test destroys
  test::PracticeMachine machine;
  test::GameRun run{machine};
  ASSERT_TRUE(run.Until(&IsThere<UserNode>));
  run.Run(0.5f);
  Tap(KeyCode::BackQuote);
  run.Run(0.5f);
  Type("studio\r");
  ASSERT_TRUE(run.Until([&] { return run.Shown("List/New paint") != nullptr; }, 300));
  // The word contains a P, the key that takes a screenshot in the studio. While the console is
  // open the letter must go there and leave no image.
  Type("players\r");
  run.Run(0.1f);
  EXPECT_TRUE(Screenshots().empty()) << "the key only writes into the console";
  run.Click("List/New paint");
  EXPECT_EQ(run.TextOf("Names/Base"), "Medium hull");
  EXPECT_EQ(run.TextOf("Editor/Colour/Value"), "000000");
  run.Click("View/Choice");
  EXPECT_EQ(run.TextOf("View/Choice"), "Hull");
  EXPECT_TRUE(DevConsole::IsOpen());
  Tap(KeyCode::BackQuote);
  run.Run(0.1f);
  EXPECT_FALSE(DevConsole::IsOpen());

  run.Click("Editor/Back");
  // The window is 64 wide but the image must be 256 wide, so its size is not simply that of the
  // window.
  Resize(64, 36);
  Tap(KeyCode::P);
  run.Run(0.1f);
  ASSERT_EQ(Screenshots().size(), 1u);
  EXPECT_EQ(ReadImage(File::ReadAllBytes(Screenshots()[0]))->Width, 256);
}

}  // namespace
}  // namespace game
