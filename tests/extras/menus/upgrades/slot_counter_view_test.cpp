/*
 * Checks how a slot counter changes between the level before the last and the last one.
 */
#include "extras/menus/upgrades/slot_counter_view.h"

#include "menus/navigation/navigation_world.h"
#include "menus/upgrades/upgrade_levels.h"
#include "ui/gauges/fill_bar.h"

namespace game {
namespace {

struct SlotCounters : testing::Test, NavigationWorld {};

TEST_F(SlotCounters, TheLastLevelShowsNoFurtherSlots) {
  auto view = Make<SlotCounterView>([](SlotCounterView& made, GameObject& object) {
    for (auto* text : {&made.CountText, &made.NextText, &made.ValueText}) *text = Ui::Label(object, "Text");
    for (auto* bar : {&made.CountFill, &made.ValueFill})
      *bar = Ui::Add<Image>(object, "Bar")->GetGameObject()->AddComponent<FillBar>();
    made.Marker = made.ExtraGraphic = Ui::Add<Image>(object, "Marker");
    made.MoreIndicator = Ui::Child(object, "More");
    made.FeatureOn = made.MoreWanted = true;
  });
  // With a maximum of 5, a count of 4 leaves one level to go, so the indicator shows and the
  // marker stays white.
  UpgradeLevels::Max = 5;
  view->SetCount(4);
  EXPECT_TRUE(Shown("More"));
  EXPECT_EQ(view->Marker->Color(), Color::White);
  view->SetValue(1);
  view->SetCount(5);
  // The next text still reads 5 + 1 = 6 at the maximum; only the indicator is hidden. The bar is
  // full at 5 of 5.
  EXPECT_THAT(Texts("Text"), ElementsAre("5", "6", "1"));
  EXPECT_TRUE(!Shown("More") && view->CountFill->Fill() == 1 && view->Marker->Color() == view->HighlightColor);
}

}  // namespace
}  // namespace game
