/*
 * Feeds hand-made frame times and positions to the smoothing of a transform and checks the
 * position and the factor that come out.
 */
#include "battle/camera/frame_smoothing.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"
#include "platform/core/time.h"

using namespace game;
using test::CameraWorld;
using test::ExpectNear;

TEST(FrameSmoothing, SpreadsTheMovementOfALongFrame) {
  CameraWorld world;
  Ref<Transform> object = GameObject::Create("Camera")->GetTransform();
  object->SetPosition({0, 0, 100});
  world.Camera().AddComponentOf<SmoothedTransform>([&](auto& smoothed) {
    smoothed.Enabled = true;
    smoothed.Target = object;
  });
  // The order matters: the clocks and the raw position are set before the event, which overwrites
  // the position with the smoothed one.
  auto move = [&](float usual, float seconds, const Vector3& position) {
    ++Clocks().FrameCount;
    Clocks().SmoothDelta = usual;
    Clocks().Delta = seconds;
    object->SetPosition(position);
    world.Engine().ScheduleEventOfType<TransformUpdatedEvent>(world.Camera());
    return object->Position();
  };
  ExpectNear(move(0.016f, 0.016f, {0, 0, 110}), {0, 0, 110}, 0.001f);
  // A frame of three times the usual length shows 1.6 of its 10 units.
  ExpectNear(move(0.016f, 0.048f, {0, 0, 120}), {0, 0, 111.6f}, 0.001f);
  move(0.016f, 0.016f, {0, 0, 120});
  EXPECT_NEAR(world.Of<SmoothingState>().Factor, 0.4f + 0.367f * 0.0192f, 0.0001f);
  for (int i = 0; i < 1000; ++i) move(0.016f, 0.016f, {0, 0, 120});
  EXPECT_GT(world.Of<SmoothingState>().Factor, 0.9f);
}
