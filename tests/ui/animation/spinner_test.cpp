/*
 * Checks that the spinner turns by a fixed angle per frame, whatever time the frame took.
 */
#include "ui/animation/spinner.h"

#include "support/menu_world.h"

namespace game {
namespace {

TEST(Spinner, TurnsClockwiseByTheSameAngleInEveryFrame) {
  test::MenuWorld world;
  auto object = world.Add("Spinner", [](GameObject& made) { made.AddComponent<Spinner>()->Angle = 30; });
  // Clockwise is negative: 0 - 30 reads as 330, then 300, though the second frame is 50 times
  // longer.
  for (auto [seconds, angle] : {std::pair(0.01f, 330.0f), {0.5f, 300.0f}}) {
    world.Frame(seconds);
    EXPECT_NEAR(object->GetTransform()->EulerAngles().Z, angle, 0.01f);
  }
}

}  // namespace
}  // namespace game
