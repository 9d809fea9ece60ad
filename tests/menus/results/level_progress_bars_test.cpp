/*
 * Checks that a progress bar starts at the points held before the battle, fills once per gained
 * level and stops at the right share of the current level. The first test drives a single bar
 * directly; the second builds the whole panel from a user, an owned hull and a battle result.
 * Level-ups are counted from the triggers that the animator has recorded.
 */
#include "menus/results/level_progress_bars.h"

#include <algorithm>

#include "menus/navigation/navigation_world.h"
#include "menus/results/result_tables.h"
#include "menus/upgrades/module_world.h"
#include "platform/ui/image.h"
#include "ui/gauges/moving_bars.h"

namespace game {
namespace {

struct LevelProgressBars : testing::Test, NavigationWorld {};

TEST_F(LevelProgressBars, BarFillsOnceForEachGainedLevel) {
  SetText("gain", "+{0}");
  auto bar = Make({400, 40}, [](GameObject& object) { return LevelProgressBarView::Build(object, "Bar"); });
  const std::int32_t thresholds[] = {0, 100, 200, 400, 800};
  // The gain of 200 ends at 250, so the bar starts at 50 and passes 100 and 200: two level-ups. It
  // stops at 50 of the 200 points between 200 and 400, a fill of 0.25.
  bar->Show(200, thresholds, LevelProgress(250, thresholds), {"gain"});
  bar->Finish();
  Pass(5);
  EXPECT_EQ(bar->GainText->Content(), "+200");
  const auto levelUps = [&] {
    // The animator keeps its writes from one Show to the next, so the count is a running total.
    // The names are compared as text.
    return std::ranges::count(bar->Animator->Writes(), LevelProgressBarView::LevelUpTrigger,
                              [](auto& write) { return std::string_view(write.Name); });
  };
  EXPECT_EQ(levelUps(), 2);
  EXPECT_NEAR(bar->Bar->SecondFill->FillAmount(), 0.25f, 0.01f);

  // 900 points lie beyond the last threshold, so there is no gain text, and the way from 850
  // crosses no level.
  bar->Show(50, thresholds, LevelProgress(900, thresholds), {"gain"});
  EXPECT_EQ(bar->GainText->Content(), "");

  const std::int32_t levelOfHull[] = {0, 500};
  // 705 less 206 is 499, one point below the threshold, so this adds exactly one level-up to the
  // earlier two.
  bar->Show(206, levelOfHull, LevelProgress(705, levelOfHull), {"gain"});
  bar->Finish();
  EXPECT_EQ(levelUps(), 3);
}

struct ItemProgressBars : test::ModuleTest {
  ItemProgressBars() : ModuleTest({"LevelProgressResultSystem"}) {}
};

TEST_F(ItemProgressBars, ItemBarStartsAtLevelBeforeTheBattle) {
  hull->OwnedItem = Entity("own hull").Share();
  // The link connects the owned hull with the market item named in the result record.
  hull->Owned().AddComponentOf<ItemLinkComponent>().MarketId = hull->Market().Id();
  hull->Owned().AddComponentOf<LevelComponent>().Level = 3;
  hull->Owned().AddComponentOf<ProgressComponent>([](auto& progress) {
    progress.Current = 450;
    progress.Required = 500;
  });
  user.AddComponentOf<LevelTableComponent>();
  user.AddComponentOf<ResultComponent>([&](ResultComponent& result) {
    result.Tables.ListA = {{.RecordId = user.Id(), .ItemIdC = hull->Market().Id(), .ItemIdD = gun->Market().Id()}};
    result.Tables.Personal.GainedItemPoints = 600;
    // 1050 points less the 600 gained gives 450 before the battle, in level 1. The bar then passes
    // 500 and 1000, two level-ups, and ends at 50 of the 500 points of level 3.
    result.Tables.Personal.Hull = {.Level = 3, .Start = 1000, .End = 1500, .Points = 1050};
  });
  const Ref<LevelProgressPanel> panel = Make(&LevelProgressPanel::Build);
  // Checked early, while the bar still shows the state before the battle.
  Run(0.2f);
  EXPECT_NEAR(panel->ItemBarA->Bar->SecondFill->FillAmount(), 0.9f, 0.01f) << "450 of the 500 points of level 1";
  EXPECT_FALSE(panel->ItemBarB->GetGameObject()->ActiveSelf()) << "the player no longer owns the weapon";
  Run(5);
  const auto writes = panel->ItemBarA->Animator->Writes();
  EXPECT_EQ(std::ranges::count(writes, LevelProgressBarView::LevelUpTrigger,
                               [](auto& write) { return std::string_view(write.Name); }),
            2);
  EXPECT_NEAR(panel->ItemBarA->Bar->SecondFill->FillAmount(), 0.1f, 0.01f);
}

}  // namespace
}  // namespace game
