/*
 * Checks camera flights between modes. A fixed pose ends in free mode, and a watched vehicle ends
 * in the mode the camera was in before. Each flight starts through Begin or Watch, then Fly steps
 * it to its end and limits how far the pose may move in one frame. The target pose is compared at
 * landing, and the camera's own transform after some more time.
 */
#include "battle/camera/modes/camera_transition.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/mode_test.h"
#include "battle/camera/modes/orbit_camera.h"

using namespace game;
using test::ExpectNear;

namespace {

using CameraTransitionTest = CameraModesTest;

}  // namespace

TEST_F(CameraTransitionTest, FlightsBeginAndEndAtTheirPoses) {
  world.Run(0.5f);
  CameraPose behind = Pose();
  const CameraPose aside{{25, 6, 10}, Quaternion::Euler(20, 350, 0)};
  for (float frame : {0.005f, 0.05f}) {
    CameraCommand command{.Kind = CameraCommand::Kinds::Pose, .Pose = aside};
    CameraTransitionState::Begin(world.Camera(), command);
    EXPECT_EQ(Pose(), behind);
    world.Frame(0.001f);
    ExpectNear(Pose().Position, behind.Position, 0.01f);
    Fly<FreeModeMarker>(frame);
    ExpectNear(Pose().Position, aside.Position, 0.01f);
    EXPECT_LT(Quaternion::Angle(Pose().Rotation, aside.Rotation), 0.1f);
    world.Run(3);
    ExpectNear(camera.Position(), aside.Position, 0.02f);

    CameraTransitionState::Begin(world.Camera(), std::nullopt);
    Fly<FollowModeMarker>(frame);
    world.Run(5);
    ExpectNear(camera.Position(), behind.Position, 0.15f);
    EXPECT_LT(Quaternion::Angle(camera.Rotation(), behind.Rotation), 1.5f);
    // The follow camera settles near its old place, not exactly on it, so the second pass needs
    // the new pose for its exact comparison.
    behind = Pose();
  }
}

TEST_F(CameraTransitionTest, ALaterCommandRedirectsTheFlight) {
  world.Run(0.5f);
  other.Watch();
  EXPECT_EQ(world.Of<CameraTransitionState>().Command->Target, other.Turret);
  world.Run(0.2f);
  const Vector3 place(-10, 8, 0);
  // This comes 0.2 s into the flight to the other turret. The new flight must go on from the pose
  // reached so far, or Fly would see a jump.
  CameraTransitionState::Begin(world.Camera(), CameraCommand{.Kind = CameraCommand::Kinds::Pose, .Pose = {place, {}}});
  Fly<FreeModeMarker>();
  ExpectNear(Pose().Position, place, 0.01f);
}

TEST_F(CameraTransitionTest, FliesToAnotherVehicleAndKeepsItsMode) {
  world.Run(0.5f);
  other.Watch();
  Fly<FollowModeMarker>();
  world.Run(5);
  // The usual place behind a target, (0, 2.866, -6.674), moved by the 30 m at which the other
  // target stands.
  ExpectNear(camera.Position(), {30, 2.866f, -6.674f}, 0.15f);

  CameraModes::Enter<OrbitModeMarker>(world.Camera());
  world.Of<OrbitCameraState>().Rotation = Quaternion::Euler(30, 90, 0);
  world.Run(0.5f);
  target.Watch();
  Fly<OrbitModeMarker>();
  CameraPose end = CameraOrbitMath::OrbitPose(*target.Turret->GetTransform(), 10, Quaternion::Euler(30, 90, 0));
  ExpectNear(Pose().Position, end.Position, 0.01f);
}
