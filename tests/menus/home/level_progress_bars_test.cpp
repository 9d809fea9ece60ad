/*
 * Checks how a level bar plays back a gain of points: which gain it prints, how often it fires the
 * level-up trigger and where the fill comes to rest.
 */
#include "menus/home/level_progress_bars.h"

#include <algorithm>

#include "menus/navigation/navigation_world.h"
#include "ui/gauges/moving_bars.h"

namespace game {
namespace {

struct LevelProgressBars : testing::Test, NavigationWorld {};

TEST_F(LevelProgressBars, AGainOverTwoLevelsRunsTheBarTwice) {
  SetText("gain", "+{0}");
  auto bar = Make({400, 40}, [](GameObject& object) { return LevelProgressBarView::Build(object, "Bar"); });
  const std::int32_t thresholds[] = {0, 100, 200, 400, 800};
  // The gain of 200 ends at 250, so the bar starts at 50 and passes 100 and 200. It stops at (250
  // - 200) / (400 - 200), which is 0.25.
  bar->Show(200, thresholds, LevelProgress(250, thresholds), {"gain"});
  bar->Finish();
  Pass(5);
  EXPECT_EQ(bar->GainText->Content(), "+200");
  const auto levelUps = [&] {
    return std::ranges::count(bar->Animator->Writes(), LevelProgressBarView::LevelUpTrigger,
                              [](auto& write) { return std::string_view(write.Name); });
  };
  EXPECT_EQ(levelUps(), 2);
  EXPECT_NEAR(bar->Bar->SecondFill->FillAmount(), 0.25f, 0.01f);

  bar->Show(50, thresholds, LevelProgress(900, thresholds), {"gain"});
  EXPECT_EQ(bar->GainText->Content(), "");

  const std::int32_t levelOfHull[] = {0, 500};
  bar->Show(206, levelOfHull, LevelProgress(705, levelOfHull), {"gain"});
  bar->Finish();
  // The writes add up over all Shows: two from the first, none from 850 to 900 beyond the last
  // threshold, and one from 499 to 705, which passes 500.
  EXPECT_EQ(levelUps(), 3);
}

}  // namespace
}  // namespace game
