/*
 * Prints the pose of the follow camera and the place of the player's tank over about eleven
 * seconds, to be read by eye; it holds no expectations.
 */
#include "battle/camera_input/follow_camera.h"

#include <gtest/gtest.h>

#include "camera_world.h"

using namespace game;
using test::BattleVehicle;
using test::CameraWorld;

TEST(FollowCameraDraft, Prints) {
  CameraWorld world;
  world.LevelGround();
  Transform& camera = world.AddCamera();
  BattleVehicle tank = world.Add({.IsOwn = true});
  auto print = [&] {
    Vector3 p = camera.Position(), a = camera.EulerAngles(), v = tank.Position();
    printf("%s %s  tank %s  mode %d\n", p.ToText().c_str(), a.ToText().c_str(), v.ToText().c_str(),
           world.IsIn<FollowModeMarker>());
  };
  print();
  world.Run(1);
  print();
  Press(KeyCode::W);
  for (int i = 0; i < 10; ++i) {
    world.Run(0.5f);
    print();
  }
  // W is still down, so the tank now turns while driving.
  Press(KeyCode::D);
  for (int i = 0; i < 10; ++i) {
    world.Run(0.5f);
    print();
  }
}
