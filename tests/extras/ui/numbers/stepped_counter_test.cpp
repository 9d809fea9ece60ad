/*
 * Counts a shown number towards its targets and interrupts it on the way. The cases cover a new
 * target, an immediate value, and numbers too large for 32 bits or for exact floats.
 */
#include "extras/ui/numbers/stepped_counter.h"

#include "platform/animation/animator.h"
#include "support/menu_world.h"

namespace game {
namespace {

struct SteppedCounters : testing::Test {
  test::MenuWorld world;
};

TEST_F(SteppedCounters, ANewTargetEndsTheRunningCount) {
  auto counter = world
                     .Add("Money",
                          [](GameObject& object) {
                            object.AddComponent<Animator>();
                            auto text = object.AddComponent<Text>();
                            object.AddComponent<SteppedCounterText>()->Text = text;
                          })
                     ->GetComponent<SteppedCounterText>();
  auto triggers = [&] { return counter->GetComponent<Animator>()->Writes().size(); };
  counter->SetImmediate(500);
  counter->AnimateTo(0);  // counts down
  world.Run(0.5f);
  EXPECT_LT(counter->Shown, 500);
  EXPECT_GT(counter->Shown, 0);
  counter->AnimateTo(100);
  // A new target first completes the old count, so the number jumps to 0 before it climbs to 100.
  EXPECT_EQ(counter->Shown, 0) << "the running count ends at once";
  world.Run(3);
  EXPECT_EQ(counter->Shown, 100);
  EXPECT_EQ(triggers(), 1u);

  counter->AnimateTo(5'000'000'000'000);
  world.Run(0.1f);
  // SetImmediate must also stop the running count, or the number would move on from 7 in the next
  // second.
  counter->SetImmediate(7);
  world.Run(1);
  EXPECT_EQ(counter->GetComponent<Text>()->Content(), "7");
  counter->AnimateTo(3'000'000'000'000);
  world.Run(20);
  EXPECT_EQ(counter->GetComponent<Text>()->Content(), "3,000,000,000,000");
  // Floats of this size lie 64 apart, so 1,000,000,030 rounds to 1,000,000,000. A count that
  // measured its distance in floats would find nothing to do.
  counter->SetImmediate(1'000'000'030);
  counter->AnimateTo(1'000'000'000);  // both numbers are equal as floats
  world.Run(2);
  EXPECT_EQ(counter->Shown, 1'000'000'000);
}

}  // namespace
}  // namespace game
