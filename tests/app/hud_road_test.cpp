#include <gtest/gtest.h>

#include <algorithm>

#include "app/game_run.h"
#include "app/practice/self_drive.h"
#include "battle/hud/hud_nodes.h"
#include "battle/hud/markers/screen_follower.h"
#include "framework/engine/iengine.h"
#include "platform/machine/input.h"
#include "platform/machine/testing.h"
#include "services/boot/engine_state.h"

namespace game {
namespace {

TEST(HudRoad, PlayerSeesTheOthersChatsAndLeavesThroughTheDialog) {
  test::PracticeMachine machine;
  test::GameRun run{machine};
  SelfDrive::PressesPlay() = true;
  const auto isThere = []<class N>(N) { return EngineState::IsRunning() && !IEngine::Select<N>().empty(); };
  ASSERT_TRUE(run.Until([&] { return isThere(HudNodes::OwnVehicle()); }));
  run.Run(1);
  EXPECT_EQ(run.TextOf("StartCountdown/Caption"), "The battle begins in");
  EXPECT_EQ(run.TextOf("Scores/First"), "0");
  const auto followers = Object::FindObjectsOfType<ScreenFollower>();
  EXPECT_EQ(followers.size(), 5u);
  EXPECT_EQ(std::ranges::count_if(followers, [](auto& follower) { return follower->Pinned; }), 2) << "his two mates";

  ASSERT_TRUE(run.Until([&] { return isThere(HudNodes::DrivingVehicle()); }));
  Tap(KeyCode::Tab);
  run.Run(0.1f);
  EXPECT_EQ(run.TextOf("Lines/hudKeysWeapon"), "Space: fire    1 to 7: use a slot");
  Tap(KeyCode::Tab);
  for (bool showsScores : {true, false, true, false, true}) {
    Tap(KeyCode::Backslash);
    run.Run(0.1f);
    EXPECT_EQ(static_cast<bool>(run.Shown("Scores/First")), showsScores);
  }
  EXPECT_FALSE(run.Shown("Lines/hudKeysWeapon"));

  Tap(KeyCode::Return);
  run.Run(0.1f);
  Type("good luck\r");
  EXPECT_TRUE(run.Until([&] { return run.TextOf("Rows/BattleChatRow (copy)/Message") == "good luck"; }, 300));

  Tap(KeyCode::Escape);
  run.Click("Buttons/Leave");
  EXPECT_TRUE(run.Until([&] { return !isThere(HudNodes::Battle()) && !run.Shown("Hud"); }, 300));
}

}  // namespace
}  // namespace game
