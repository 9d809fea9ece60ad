/*
 * Runs time against two countdown panels, one fed by the components of a time limit, the other by
 * an announcement event. The tests read the label's number and, through the holder's flag or the
 * group's alpha, whether the panel is shown. For the time limit the number is the time left,
 * rounded up.
 */
#include "battle/hud/timers/countdowns.h"

#include <gtest/gtest.h>

#include "battle/hud/battle_panels.h"
#include "battle/world/battle_progress.h"
#include "services/loop/game_time.h"
#include "ui/animation/clips.h"

namespace game {
namespace {

using CountdownsTest = BattlePanels;

TEST_F(CountdownsTest, LastSecondsOfTheTimeLimitAreVisible) {
  const CountdownPanel& panel = *Widget<TimeLimitCountdown>().GetComponent<CountdownPanel>();
  battle.AddComponentOf<TimerStart>();
  // The timer is already 0.5 seconds old: after 2.2 more, 13 - 2.7 = 10.3 are left and the panel
  // is hidden; after 3.2 it is 9.3, shown as 10.
  battle.AddComponentOf<TimerRunning>().Start.StartedAt = GameTime::Now() - 0.5f;
  battle.AddComponentOf<TimeLimit>().Seconds = 13;
  battle.AddComponentOf<BattleStartedComponent>();
  Run(2.2f);
  EXPECT_FALSE(panel.Holder->GetBool(ShownFlag));
  Run(1);
  EXPECT_TRUE(panel.Holder->GetBool(ShownFlag));
  EXPECT_EQ(panel.Label->Seconds, 10);
  Run(0.5f);
  EXPECT_EQ(panel.Label->Seconds, 9) << "between two ticks";
  EXPECT_TRUE(panel.Label->SecondsText->IsActiveAndEnabled());
  EXPECT_EQ(panel.Caption->Content(), "hudCountdownEnd");
  battle.AddComponentOf<OutcomeRecord>();
  Run(2);
  EXPECT_FALSE(panel.Holder->GetBool(ShownFlag));
}

TEST_F(CountdownsTest, WholeTimeLimitIsVisibleIfTheServerRequestsIt) {
  const CountdownPanel& panel = *Widget<TimeLimitCountdown>().GetComponent<CountdownPanel>();
  battle.AddComponentOf<TimerStart>();
  battle.AddComponentOf<TimerRunning>().Start.StartedAt = GameTime::Now();
  battle.AddComponentOf<TimeLimit>().Seconds = 300;
  // The marker shows the panel long before the last seconds; 298.5 left then reads 299.
  battle.AddComponentOf<TimerDisplayMarker>();
  battle.AddComponentOf<BattleStartedComponent>();
  Run(1.5f);
  EXPECT_EQ(panel.Label->Seconds, 299);
  EXPECT_EQ(panel.GetComponent<CanvasGroup>()->Alpha, 1);
}

TEST_F(CountdownsTest, AnnouncedCountdownStopsAtOne) {
  const CountdownPanel& panel = *Widget<AnnouncedCountdown>().GetComponent<CountdownPanel>();
  CountdownAnnouncedEvent announcement;
  announcement.Seconds = 5;
  Send(battle, announcement);
  // The label starts one above the announced 5, and after 7 seconds it rests near 1 instead of
  // reaching 0.
  EXPECT_EQ(panel.Label->Seconds, 6);
  Run(7);
  EXPECT_NEAR(panel.Label->Seconds, 1.01, 0.011);
  Send<CountdownCancelledEvent>(battle);
  EXPECT_FALSE(panel.Holder->GetBool(ShownFlag));
}

}  // namespace
}  // namespace game
