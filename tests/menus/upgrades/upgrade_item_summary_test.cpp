/*
 * Fills the summary of a hull, first with no item, then with one and later with three detail
 * entries, and checks its texts, rows and level display.
 */
#include "menus/upgrades/upgrade_item_summary.h"

#include "menus/upgrades/module_world.h"
#include "ui/numbers/animated_float_text.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class ItemSummary : public ModuleTest {};

TEST_F(ItemSummary, ASummaryShowsTheMainStatsOfAHull) {
  const auto summary = Make(&UpgradeItemSummary::Build);
  auto& details = hull->Market().GetComponentOf<ItemDetailsComponent>();
  details.Caption = "Heavy class";
  details.Entries = {{"Speed", 0.5f}};
  EXPECT_THAT(ShownTexts(summary), ElementsAre("", "")) << "no item";
  Events.clear();
  summary->Show(hull, "Scout", 7);
  Run(0.5f);
  EXPECT_THAT(Events, testing::Contains("ItemSelectedEvent"));
  EXPECT_THAT(ShownTexts(summary), ElementsAre("Hull", "Heavy class", "Level Scout", "7", "Speed"));
  // Two copies of "More" are appended, and the summary must be shown again to pick them up; the
  // row at index 1 then becomes visible.
  details.Entries.resize(3, {"More", 1});
  summary->Show(hull, "Scout", 7);
  EXPECT_TRUE(IsActive(summary->Rows[1]));
  summary->HideMarker();
  EXPECT_FALSE(IsActive(summary->LevelDisplay));
}

}  // namespace
