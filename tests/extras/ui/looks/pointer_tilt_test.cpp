/*
 * Moves the pointer to the right edge of the screen, lets the object turn, and then switches
 * following off.
 */
#include "extras/ui/looks/pointer_tilt.h"

#include "platform/machine/screen.h"
#include "platform/machine/testing.h"
#include "ui/small_views.h"

namespace game {
namespace {

struct TiltedObjects : SmallViews {};

TEST_F(TiltedObjects, AnObjectTiltsTowardsThePointerAndBack) {
  auto tilted = Make<PointerTilt>();
  // The pointer keeps the object's own height, so just the turn around Y matters.
  MovePointer(static_cast<float>(Screen::Width()), tilted->GetTransform()->Position().Y);
  world.Run(2);
  const float angle = tilted->GetTransform()->EulerAngles().Y;
  // Angles are read from 0 to 360, so 355 is a turn of -5 degrees.
  EXPECT_NEAR(angle, 355, 0.5f) << "half of the screen lies between them";
  tilted->Follow = false;
  world.Run(1);
  EXPECT_EQ(tilted->GetTransform()->EulerAngles().Y, 0);
}

}  // namespace
}  // namespace game
