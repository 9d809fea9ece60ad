#pragma once

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "battle/camera/modes/camera_modes.h"

namespace game {

/// A camera that watches one of two targets.
class CameraModesTest : public testing::Test {
 protected:
  CameraModesTest() { target.Watch(); }

  CameraPose& Pose() { return world.Of<CameraTargetPose>().Pose; }
  void Tap(std::vector<KeyCode> keys) {
    for (KeyCode key : keys) Press(key), world.Frame();
    for (KeyCode key : keys) Release(key), world.Frame();
  }
  /// Runs a flight to its end. The camera must not jump.
  template <class Mode>
  void Fly(float frame = 0.01f) {
    ASSERT_TRUE(world.IsIn<TransitionMarker>());
    Vector3 position = Pose().Position;
    float length = Vector3::Distance(position, world.Of<CameraTransitionState>().P3), time = 0;
    for (; world.IsIn<TransitionMarker>() && time < 1; time += frame) {
      world.Frame(frame);
      if (!world.IsIn<TransitionMarker>()) break;
      EXPECT_LT(Vector3::Distance(Pose().Position, position), (3 * length + 4) * frame / 0.55f);
      position = Pose().Position;
    }
    EXPECT_TRUE(world.IsIn<Mode>());
    EXPECT_NEAR(time, 0.5f, 0.11f);  // slightly early, because it slows down from the first frame after the middle
  }

  test::CameraWorld world;
  Transform& camera = world.AddCamera();
  test::StandIn target{world}, other{world, {30, 0, 0}};
};

}  // namespace game
