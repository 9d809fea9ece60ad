/*
 * Checks the panel that counts a value up or down after a battle and previews the distance to the
 * next league, which is looked up among the step entities made by the fixture.
 */
#include "menus/results/value_delta_panel.h"

#include "menus/navigation/navigation_world.h"
#include "model/items/entity_looks.h"

namespace game {
namespace {

struct League : testing::Test, NavigationWorld {
  League() : NavigationWorld({"StepLookupSystem"}) {}
  IEntity& Step(int level, double value) {
    return With(Of<StepLevelComponent>(level, value), IconKeyComponent(), StepRewardComponent());
  }
  Ref<ValueDeltaPanel> panel = Make({600, 60}, &ValueDeltaPanel::Build);
  IEntity &bronze = Step(1, 0), &silver = Step(2, 500);
};

TEST_F(League, ValueCountsFromFormerToCurrentValue) {
  panel->Show(bronze, 120.7, 0, false, -30, false);
  panel->AnimateDelta();
  EXPECT_EQ(TextOf("Delta"), "-30");
  // The count runs from 150 down to 120; the fraction of 120.7 is dropped.
  Pass(1);
  EXPECT_EQ(TextOf("Value"), "120");
  panel->Show(bronze, 120, 0, false, 0, false);
  panel->AnimateDelta();
  EXPECT_FALSE(Shown("Delta"));
}

TEST_F(League, OnlyLargerOverrideMovesNextLeague) {
  panel->Show(bronze, 120.7, 0, false, 0, false);
  panel->SetOverride(silver.Id(), 400);
  // Silver starts at 500, so the override of 400 has no effect: 500 - 120 = 380. The later 600 is
  // larger and gives 480.
  EXPECT_EQ(panel->Preview->Info.Delta, 380);
  panel->SetOverride(silver.Id(), 600);
  EXPECT_EQ(panel->Preview->Info.Delta, 480);
  panel->Show(silver, 700, 0, false, 0, false);
  EXPECT_EQ(panel->Preview->Info.Delta, 480) << "the next league is unknown, so the preview stays";
  panel->Show(With(), 700, 0, false, 0, false);
  Events.clear();
  panel->Show(silver, 700, 12, true, 0, false);
  EXPECT_EQ(Count("IntTagRecord"), 0);
  // The flag passed as true makes the panel show 12 in place of the value 700.
  EXPECT_EQ(TextOf("Value"), "12");
}

}  // namespace
}  // namespace game
