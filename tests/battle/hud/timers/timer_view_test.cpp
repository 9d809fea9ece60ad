/*
 * Checks two clocks fed by one battle entity: before the start time the clock to the start is
 * visible, after it the clock of the time left.
 */
#include "battle/hud/timers/timer_view.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"
#include "battle/world/battle_progress.h"

namespace game {
namespace {

using TimerViewTest = HudTest;

TEST_F(TimerViewTest, ClocksShowTheTimeToTheStartThenTheTimeLeft) {
  auto& timers = Widget<HudBattleTimers>();
  auto left = timers.Left->GetComponent<Text>(), toStart = timers.ToStart->GetComponent<Text>();
  IEntity& battle = Entity<BattleWaitingComponent>();
  battle.AddComponentOf<BattleTimeComponent>([](auto& times) { times = {}, times.Left = 300, times.ToStart = 90; });
  Frame();
  EXPECT_EQ(left->Content(), "5:00");
  EXPECT_EQ(toStart->Content(), "1:30");

  battle.AddComponentOf<BattleStartedComponent>([](auto& start) { start.Time = GameTime::Now() + 5.5f; });
  // 5.5 seconds to the start are shown as 6, and the time left stays at 300 because the battle has
  // not begun.
  Frame();
  EXPECT_EQ(left->Content(), "5:00");
  EXPECT_EQ(toStart->Content(), "0:06") << "rounded up, like the countdown next to it";
  EXPECT_TRUE(toStart->IsActiveAndEnabled());
  EXPECT_FALSE(left->IsActiveAndEnabled());

  battle.RemoveComponentOf<BattleWaitingComponent>();
  // 300 - 120 leaves 180 seconds, 3:00; with 500 passed the result would be negative and is shown
  // as 0:00.
  battle.GetComponentOf<BattleStartedComponent>().Time = GameTime::Now() - 120;
  Frame();
  EXPECT_EQ(left->Content(), "3:00");
  EXPECT_FALSE(toStart->IsActiveAndEnabled());
  EXPECT_TRUE(left->IsActiveAndEnabled());
  battle.GetComponentOf<BattleStartedComponent>().Time = GameTime::Now() - 500;
  Frame();
  EXPECT_EQ(left->Content(), "0:00");
}

}  // namespace
}  // namespace game
