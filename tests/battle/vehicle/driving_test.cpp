/*
 * Prints position, speed and the upward tilt of a vehicle that stands for 5 s and then drives for
 * 4 s with W held. It has no expectations, so its output has to be read.
 */
#include <gtest/gtest.h>

#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace platform;
using test::BattleVehicle;
using test::BattleWorld;

TEST(Driving, StandsAndDrives) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle tank = world.Add({.IsOwn = true});
  for (int i = 0; i < 10; ++i) {
    world.Run(0.5f);
    printf("%s v=%.3f up=%.5f\n", tank.Position().ToText("F4").c_str(), tank.Speed(), tank.Body().GetTransform()->Up().Y);
  }
  Press(KeyCode::W);
  for (int i = 0; i < 16; ++i) {
    world.Run(0.25f);
    printf("%s v=%.3f up=%.5f\n", tank.Position().ToText("F4").c_str(), tank.Speed(), tank.Body().GetTransform()->Up().Y);
  }
}
