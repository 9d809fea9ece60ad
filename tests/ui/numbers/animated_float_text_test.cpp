/*
 * Checks that an AnimatedFloatText approaches its target over time instead of jumping there, and
 * ends with the target written in its format.
 */
#include "ui/numbers/animated_float_text.h"

#include "support/menu_world.h"

namespace game {
namespace {

struct AnimatedFloats : testing::Test {
  test::MenuWorld world;
};

TEST_F(AnimatedFloats, ANumberMovesTowardsItsTarget) {
  auto number = world
                    .Add("Level",
                         [](GameObject& object) {
                           auto text = object.AddComponent<Text>();
                           auto animated = object.AddComponent<AnimatedFloatText>();
                           animated->Text = text;
                           animated->Format = "{0:0.0}";
                         })
                    ->GetComponent<AnimatedFloatText>();
  number->SetTarget(2.5f);
  // After 0.1 s the number must still be on its way; 0.2 s more must be enough to arrive.
  world.Run(0.1f);
  EXPECT_GT(number->Shown(), 0);
  EXPECT_LT(number->Shown(), 2.5f);
  world.Run(0.2f);
  EXPECT_EQ(number->GetComponent<Text>()->Content(), "2.5");
}

}  // namespace
}  // namespace game
