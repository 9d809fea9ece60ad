/*
 * Checks that a linked object follows the camera's movement and takes over its rotation.
 */
#include "extras/battle/camera/camera_companion.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"

using namespace game;
using test::CameraWorld;
using test::ExpectNear;

TEST(CameraCompanion, MovesWithTheCamera) {
  CameraWorld world;
  Transform& camera = world.AddCamera();
  Ref<Transform> companion = GameObject::Create("Companion")->GetTransform();
  companion->SetPosition({0, 0, 5});
  Ref<CameraCompanion> link = camera.GetGameObject()->AddComponent<CameraCompanion>();
  link->Transform = companion;
  world.Camera().AddComponent(link);
  camera.SetPose({1, 0, 0}, Quaternion::Euler(0, 90, 0));
  world.Frame();
  // The offset of 5 along Z is kept in world axes. If it turned with the camera, the result would
  // be (6, 0, 0).
  ExpectNear(companion->Position(), {1, 0, 5}, 1e-5f);
  EXPECT_NEAR(companion->EulerAngles().Y, 90, 0.01f);
}
