/*
 * Sets a battle's time and start and watches which of two warnings appear. The time that counts is
 * Left minus the seconds since the start; shown gives one character for each warning, x for
 * active.
 */
#include "battle/hud/timers/countdown_warnings.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"
#include "battle/world/battle_progress.h"

namespace game {
namespace {

using CountdownWarningsTest = HudTest;

TEST_F(CountdownWarningsTest, WarningsAppearOneByOne) {
  auto& warnings = Widget<CountdownWarnings>();
  auto shown = [&] {
    std::string text;
    for (auto& warning : warnings.Entries) text += warning->Object->ActiveSelf() ? 'x' : '-';
    return text;
  };
  IEntity& battle = Entity<>();
  battle.AddComponentOf<BattleTimeComponent>([](auto& times) { times.Left = 45; });
  battle.AddComponentOf<BattleStartedComponent>([](auto& start) { start.Time = GameTime::Now(); });
  Frame();
  EXPECT_EQ(shown(), "--");
  // 45 - 15.1 leaves 29.9 seconds, which is due for the second warning and skips the first.
  Run(15.1f);
  EXPECT_EQ(shown(), "-x") << "there never was a minute left";
  EXPECT_TRUE(GameObject::Find("WarningFlash (copy)"));
  Run(3.1f);
  EXPECT_FALSE(GameObject::Find("WarningFlash (copy)"));

  battle.GetComponentOf<BattleTimeComponent>().Left = 100;
  Send<BattleTimeChangedEvent>(battle);
  EXPECT_EQ(shown(), "--");
  // Both warnings are overdue at once, yet a frame shows just one, so the second needs another
  // frame.
  battle.GetComponentOf<BattleTimeComponent>().Left = -100;
  Frame();
  EXPECT_EQ(shown(), "x-");
  Frame();
  EXPECT_EQ(shown(), "xx");

  // 60.1 seconds are left here and 59.9 after the run, so the first warning would fall due if
  // there were no outcome.
  battle.GetComponentOf<BattleTimeComponent>().Left =
      GameTime::Now() - battle.GetComponentOf<BattleStartedComponent>().Time + 60.1f;
  Send<BattleTimeChangedEvent>(battle);
  battle.AddComponentOf<OutcomeRecord>();
  Run(0.2f);
  EXPECT_EQ(shown(), "--") << "it is over";

  warnings.Start(100);
  warnings.ShowNext();
  EXPECT_EQ(shown(), "x-");
  const auto isHidden = [&](bool hidden) { warnings.GetGameObject()->SetActive(!hidden); };
  isHidden(true);
  warnings.ShowNext();
  isHidden(false);
  EXPECT_EQ(shown(), "--") << "hidden warnings do not reappear";

  // A negative time leaves no threshold to wait for, and asking for the next warning then throws.
  warnings.Start(-1);
  EXPECT_EQ(warnings.NextThreshold, -1);
  EXPECT_THROW(warnings.ShowNext(), InvalidOperationError);
}

}  // namespace
}  // namespace game
