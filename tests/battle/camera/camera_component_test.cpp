/*
 * Checks the field of view for screen shapes from 5:4 to 16:3, and that the camera uses it from
 * the start and takes a new one in the frame after the screen is resized.
 */
#include "battle/camera/camera_component.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"

using namespace game;
using test::CameraWorld;

TEST(AspectFieldOfView, DependsOnTheShapeOfTheScreen) {
  struct Case {
    int Width, Height;
    float Degrees;
  };
  for (const Case& c : {Case{1024, 768, 45}, Case{1280, 1024, 45}, Case{1920, 1200, 48.545f}, Case{1920, 1080, 50.748f},
                        Case{2560, 1080, 49.852f}, Case{3440, 1440, 49.826f}, Case{5760, 1080, 47.398f}}) {
    // The expected values are half of the full angle, in degrees.
    EXPECT_NEAR(AspectFieldOfView::FullAngleRadians(c.Width, c.Height) * Mathf::Rad2Deg / 2, c.Degrees, 0.001f);
  }
  CameraWorld world;
  world.AddCamera();
  EXPECT_NEAR(world.Of<CameraComponent>().FieldOfView(), 50.748f, 0.001f);
  Resize(1024, 768);
  world.Frame();
  EXPECT_NEAR(world.Of<CameraComponent>().FieldOfView(), 45, 0.001f);
}
