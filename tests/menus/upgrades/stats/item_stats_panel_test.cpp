/*
 * Takes one stats panel through its chart, list, extra and back-button states and checks what is
 * visible along the way. The steps build on one another, so their order matters.
 */
#include "menus/upgrades/stats/item_stats_panel.h"

#include "menus/upgrades/module_world.h"

using namespace game;
using namespace test;

using testing::ElementsAre;

namespace {

class StatsPanels : public ModuleTest {
 protected:
  Ref<ItemStatsPanel> StatsPanel() {
    return Make([](GameObject& object) { return Ui::OwnEntity(object), ItemStatsPanel::Build(object); });
  }
};

TEST_F(StatsPanels, TheStatsPanelShowsOneSubPanelAtATime) {
  const auto panel = StatsPanel();
  panel->ShowChart(3, 9.5, 2, "EUR");
  // A count of 0 adds no text, while 4 appears as "x4".
  panel->ShowList("Title", "Sub", {{0, "", "One"}, {4, "", "Two", "new"}});
  EXPECT_THAT(ShownTexts(panel),
              ElementsAre("Title", "Sub", "One", "Two", "x4", "new", "2 in stock", "3 for 9.50 EUR"));
  panel->ShowExtra();
  panel->HideExtra();
  panel->RestoreExtra();
  EXPECT_TRUE(Shows("Made/Extra"));
  panel->ShowBackButton();
  // Once the back button is shown, RestoreExtra no longer brings the extra back.
  panel->RestoreExtra();
  EXPECT_FALSE(Shows("Made/Extra"));
  Run(0.05f);
  ClickOn("Done");
  EXPECT_THAT(ShownTexts(panel), ElementsAre("Nothing selected", "", "Choose an entry to see its details"));
}

}  // namespace
