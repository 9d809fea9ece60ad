/*
 * Checks how a launched vehicle is freed from its speed limit during flight and gets it back after
 * landing. The first test sets the clock by hand and reads the phases, the second lets a real
 * vehicle fly.
 */
#include "battle/vehicle/driving/launch_velocity.h"

#include <gtest/gtest.h>

#include "platform/core/time.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(LaunchVelocity, SuspendsTheSpeedLimitUntilAfterTheLanding) {
  Runtime runtime;
  auto at = [](double seconds) { Clocks().Level = seconds; };
  LaunchVelocity launch;
  at(5);
  launch.Start({0, 20, 0});
  struct Moment {
    double Age;
    bool IsHolding, IsSuspending, IsExpired;
    float Limit;
  };
  // The ages lie on both sides of each change: holding ends by 0.1 s, suspending before 0.3 s, and
  // expiry comes between 9.9 and 10.1 s.
  for (const Moment& m :
       {Moment{0.05, true, true, false, 0}, Moment{0.1, false, true, false, 0}, Moment{0.3, false, false, false, 0},
        Moment{9.9, false, false, false, 0}, Moment{10.1, false, false, true, 0}}) {
    at(5 + m.Age);
    EXPECT_EQ(launch.IsHolding(), m.IsHolding) << m.Age;
    EXPECT_EQ(launch.IsSuspending(), m.IsSuspending) << m.Age;
    EXPECT_EQ(launch.IsExpired(), m.IsExpired) << m.Age;
    EXPECT_EQ(launch.SpeedLimitFactor(), m.Limit) << m.Age;
  }
  at(7);
  launch.MarkLanded();
  at(8.2);
  launch.MarkLanded();  // the second call has no effect
  // The landing counts from 7, so 1.2 s have passed here. The limit is fully back by 9.5.
  EXPECT_NEAR(launch.SpeedLimitFactor(), 0.25f, 1e-5f);
  at(9.5);
  EXPECT_EQ(launch.SpeedLimitFactor(), 1);
  launch.Start({0, 20, 0});
  at(10.5);
  EXPECT_EQ(launch.SpeedLimitFactor(), 0) << "a new flight begins without the old landing";
  EXPECT_FALSE(launch.IsExpired());
}

TEST(LaunchVelocity, ALaunchedVehicleFliesFasterThanItCanDrive) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  vehicle.Vehicle->AddComponentOf<LaunchVelocity>().Start({0, 8, 25});
  world.Run(1);
  // The vehicle can drive at 12 m/s at most, so keeping 25 shows that the limit is suspended.
  EXPECT_NEAR(vehicle.Speed(), 25, 1.5f);
  EXPECT_GT(vehicle.Position().Y, 2);
  world.Run(9);
  EXPECT_FALSE(vehicle.Vehicle->HasComponentOf<LaunchVelocity>());
  EXPECT_LT(vehicle.Speed(), 0.1f);
}
