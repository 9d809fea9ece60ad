/*
 * Checks that a new count on a DeltaCounterView first jumps to the target of the running one, here
 * 200, before it heads for 150.
 */
#include "ui/numbers/delta_counter_view.h"

#include "menus/navigation/navigation_world.h"

namespace game {
namespace {

struct DeltaCounters : testing::Test, NavigationWorld {};

TEST_F(DeltaCounters, ANewTargetFinishesTheRunningCount) {
  auto counter =
      Make<DeltaCounterView>([](auto& made, GameObject& object) { made.Label = Ui::Label(object, "Label"); });
  counter->SetBase(100);
  counter->SetValue(100);
  counter->AnimateTo(200);
  Pass(0.3f);
  EXPECT_GT(counter->Current, 100);
  EXPECT_LT(counter->Current, 200);
  counter->AnimateTo(150);
  EXPECT_EQ(counter->Current, 200);
  Pass(2);
  // The label shows the distance from the base: 150 - 100.
  EXPECT_EQ(counter->Label->Content(), "50");
}

}  // namespace
}  // namespace game
