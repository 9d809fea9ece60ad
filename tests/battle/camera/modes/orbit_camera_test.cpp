#include "battle/camera/modes/orbit_camera.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/mode_test.h"

using namespace game;
using test::ExpectNear;

namespace {

using OrbitCameraTest = CameraModesTest;

}  // namespace

TEST_F(OrbitCameraTest, OrbitsByMouse) {
  CameraModes::Enter<OrbitModeMarker>(world.Camera());
  OrbitCameraState& orbit = world.Of<OrbitCameraState>();
  SetAxis("MouseX", 3);
  SetAxis("MouseY", -3);
  for (float frame : {0.1f, 0.004f}) {  // the result must not depend on the frame rate
    orbit.Rotation = Quaternion::Euler(0, 350, 0);
    world.Frame(frame);
    ExpectNear(orbit.Rotation.EulerAngles(), {6, 2, 0}, 0.01f);
  }
  SetAxis("MouseWheel", -1);
  world.Frame();
  EXPECT_NEAR(orbit.Distance, 30, 0.001f);
  world.Run(1);
  ExpectNear(orbit.Rotation.EulerAngles(), {80, orbit.Rotation.EulerAngles().Y, 0}, 0.05f);
  EXPECT_EQ(orbit.Distance, 50);
  SetAxis("MouseWheel", 1);
  world.Run(0.1f);
  EXPECT_EQ(orbit.Distance, 5);
}

TEST_F(OrbitCameraTest, OrbitsBelowCeilingsAndInFrontOfWalls) {
  // 2 m behind the calculated point, and raised by up to 2 m near the target.
  ExpectNear(CameraOrbitMath::ResolveObstruction({}, {0, 0, -10}, 50), {0, (1 - 12 / 50.0f) * 2, -12}, 0.001f);
  world.Ground({0, 0, -6.5f}, {20, 4, 1});
  ExpectNear(CameraOrbitMath::ResolveObstruction({}, {0, 0, -10}, 50), {0, (1 - 8 / 50.0f) * 2, -8}, 0.001f);
  world.Ground({0, 6, 12}, {4, 2, 4});  // the lower side is at y = 5
  ExpectNear(CameraOrbitMath::ResolveObstruction({0, 4, 0}, {0, 4, 10}, 50), {0, 3 + (1 - 12 / 50.0f) * 2, 12}, 0.001f);
}
