/*
 * Drives the player's vehicle with key presses and checks how its speed ramp climbs, is capped and
 * falls back. One vehicle keeps its state throughout, so the steps depend on their order.
 */
#include "battle/vehicle/driving/speed_ramp.h"

#include <gtest/gtest.h>

#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(SpeedRamp, ClimbsWithInputAndDropsWithoutIt) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  auto& ramp = vehicle.Vehicle->GetComponentOf<SpeedRampComponent>();
  Press(KeyCode::W);
  world.Run(1);
  EXPECT_NEAR(ramp.Current, 0.4f, 0.02f);  // rises to 0.8 in 2 s
  world.Run(2);
  EXPECT_FLOAT_EQ(ramp.Current, 0.8f);
  vehicle.Vehicle->GetComponentOf<RampModeComponent>().Requested = true;
  world.Run(0.8f);
  EXPECT_FLOAT_EQ(ramp.Current, 0.8f);
  // 2.3 s have now passed since the request. The 1.3 s after the delay are ample for the missing
  // 0.2 at 0.4 per second.
  world.Run(1.5f);
  EXPECT_FLOAT_EQ(ramp.Current, 1);  // the raised limit applies after one second
  Release(KeyCode::W);
  Press(KeyCode::D);
  vehicle.Vehicle->GetComponentOf<RampModeComponent>().Requested = false;
  world.Run(2);
  EXPECT_FLOAT_EQ(ramp.Current, 0.5f);
  Release(KeyCode::D);
  world.Run(0.05f);
  EXPECT_EQ(ramp.Current, 0);
}
