/*
 * Checks the free camera in two parts. The first flies it with keys and mouse through the mode's
 * settings, whose pose the input changes directly, and compares the result after one second or one
 * frame. The second calls the collision math alone, with a start and a wanted place.
 */
#include "battle/camera/modes/free_camera.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "battle/camera/modes/camera_modes.h"
#include "battle/camera/modes/mode_test.h"

using namespace game;
using test::ExpectNear;

namespace {

using FreeCameraTest = CameraModesTest;

}  // namespace

TEST_F(FreeCameraTest, FliesByKeysAndMouse) {
  CameraModes::Enter<FreeModeMarker>(world.Camera());
  FreeCameraSettings& settings = world.Of<FreeCameraSettings>();
  EXPECT_EQ(settings.Pose, Pose());
  auto fly = [&](std::vector<KeyCode> keys, float frame) {
    settings.Pose = {{0, 50, 0}, Quaternion::Euler(30, 0, 0)};
    for (KeyCode key : keys) Press(key);
    // Rounding matters, because 1 / frame can come out slightly below a whole number and would
    // then lose a frame.
    for (int i = 0; i < std::lround(1 / frame); ++i) world.Frame(frame);
    for (KeyCode key : keys) Release(key);
    // A tiny frame without keys lets the release take effect before the next flight starts.
    world.Frame(0.0001f);
    return settings.Pose;
  };
  const Vector3 ahead = Quaternion::Euler(30, 0, 0) * Vector3::Forward;
  ExpectNear(fly({KeyCode::W}, 0.02f).Position, Vector3(0, 50, 0) + ahead * 13, 0.01f);
  ExpectNear(fly({KeyCode::W, KeyCode::D}, 0.02f).Position,
             Vector3(0, 50, 0) + (ahead + Vector3::Right).Normalized() * 13, 0.01f);
  // Shift doubles the speed from 13 to 26 m/s, and Control does not slow the movement down. It
  // does matter for the arrow keys below, where the camera turns only 5 degrees in a second.
  ExpectNear(fly({KeyCode::W, KeyCode::LeftShift, KeyCode::LeftControl}, 0.02f).Position,
             Vector3(0, 50, 0) + ahead * 26, 0.01f);
  settings.LevelMove = true;
  ExpectNear(fly({KeyCode::W}, 0.02f).Position, {0, 50, 13}, 0.01f);
  for (float frame : {0.05f, 0.002f}) {  // even if the camera turns by less than 1/7 degree in a frame
    ExpectNear(fly({KeyCode::RightArrow, KeyCode::LeftControl}, frame).Rotation.EulerAngles(), {30, 35, 0}, 0.1f);
  }
  EXPECT_NEAR(fly({KeyCode::DownArrow}, 0.02f).Rotation.EulerAngles().X, 86, 0.1f);
  for (float frame : {0.05f, 0.002f}) {
    settings.Pose = {{0, 50, 0}, Quaternion::Euler(30, 0, 0)};
    PressMouse(1);
    SetAxis("MouseX", 6);
    world.Frame(frame);
    // The mouse reports a movement and not a speed, so the same 6 units must turn the camera by 14
    // degrees in a long frame and in a short one.
    ExpectNear(settings.Pose.Rotation.EulerAngles(), {30, 14, 0}, 0.1f);
  }
}

TEST_F(FreeCameraTest, SlidesAlongWallsAndStaysAboveTheGround) {
  world.Ground({0, 10, 3}, {20, 10, 2});  // a wall 2 m in front of the camera
  // The wall's face is at z = 2. The step towards it is dropped and the step along it is kept.
  ExpectNear(FreeCamera::ResolveMove({0, 10, 0}, {1, 10, 1}), {1, 10, 0}, 1e-4f);
  world.Ground({50, -1, 0}, {10, 2, 10});
  // The top of this box is at y = 0, and the camera stays at least 2 m above it: a wanted height
  // of 1 becomes 2, while 3 is left alone.
  ExpectNear(FreeCamera::ResolveMove({50, 5, 0}, {50, 1, 0}), {50, 2, 0}, 1e-4f);
  ExpectNear(FreeCamera::ResolveMove({50, 5, 0}, {50, 3, 0}), {50, 3, 0}, 1e-4f);
}
