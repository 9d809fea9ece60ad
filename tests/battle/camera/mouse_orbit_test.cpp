/*
 * Drives the orbit behaviour with set axis values and checks the angles and the position after
 * each frame, first with no button, then with the left, with Shift and with the right. Axes and
 * the left button stay set to the end, so the expected values add up over the steps.
 */
#include "battle/camera/mouse_orbit.h"

#include <gtest/gtest.h>

#include "battle/camera/camera_world.h"

using namespace game;
using test::ExpectNear;

TEST(MouseOrbitBehaviour, TurnsAndMovesByMouse) {
  Runtime runtime;
  Ref<MouseOrbitBehaviour> orbit = GameObject::Create("Orbit")->AddComponent<MouseOrbitBehaviour>();
  orbit->YawSpeed = orbit->PitchSpeed = 100;
  orbit->MaxPitch = 45;
  Ref<Transform> place = orbit->GetTransform();
  SetAxis("MouseX", 1);
  SetAxis("MouseY", -10);
  SetAxis("Vertical", 2);
  runtime.Frame(0.1f);
  EXPECT_EQ(orbit->Yaw, 0);
  PressMouse(0);
  runtime.Frame(0.1f);
  runtime.Frame(0.7f);  // the length of the frame must not matter
  // Each frame turns by axis * speed * 0.02, whatever its length: 1 * 100 * 0.02 = 2 degrees of
  // yaw, so 4 after two frames, and 10 * 100 * 0.02 = 20 of pitch, so 40.
  EXPECT_EQ(orbit->Yaw, 4);
  ExpectNear(place->LocalEulerAngles(), {40, 4, 0}, 0.01f);
  EXPECT_TRUE(place->Position().Equals({}));

  for (KeyCode shift : {KeyCode::LeftShift, KeyCode::RightShift}) {
    Press(shift);
    runtime.Frame(0.1f);
    Release(shift);
  }
  // Holding either Shift key stops the turning although the left button is still down.
  EXPECT_EQ(orbit->Yaw, 4);
  PressMouse(1);
  runtime.Frame(0.1f);
  // The pitch would reach 60 and is held at MaxPitch, 45. The move of 2 follows the rotation
  // already turned in this frame, and it too ignores the frame's length.
  ExpectNear(place->Position(), Quaternion::Euler(45, 6, 0) * Vector3(0, 0, 2), 0.001f);
}
