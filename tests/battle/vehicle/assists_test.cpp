// What helps a driver: launches, walls, getting back on the tracks, limits; and the engine's demand.

#include <gtest/gtest.h>

#include "battle/vehicle/contacts/impact_report.h"
#include "battle/vehicle/driving/chassis.h"
#include "battle/vehicle/driving/launch_velocity.h"
#include "battle/vehicle/driving/speed_ramp.h"
#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "framework/system.h"
#include "platform/core/time.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(LaunchVelocity, RelaxesTheSpeedLimitUntilAfterTheLanding) {
  Runtime runtime;
  // Sets the clock directly, so that the limits between the states can be met exactly without
  // running frames.
  auto at = [](double seconds) { Clocks().Level = seconds; };
  LaunchVelocity launch;
  at(5);
  launch.Start({0, 20, 0});
  struct Moment {
    double Age;
    bool IsHolding, IsSuspending, IsExpired;
    float Limit;
  };
  // Holding is over at 0.1 s, suspending somewhere between 0.1 and 0.3 s, and the launch expires
  // between 9.9 and 10.1 s. Without a landing the factor stays 0 all the time.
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
  launch.MarkLanded();  // counts once
  // The landing at 7 is 1.2 s old here. If the second call counted, it would have just happened
  // and the factor would still be lower.
  EXPECT_NEAR(launch.SpeedLimitFactor(), 0.25f, 1e-5f);
  at(9.5);
  EXPECT_EQ(launch.SpeedLimitFactor(), 1);
  launch.Start({0, 20, 0});
  at(10.5);
  // The second launch is one second old. Had the landing at 7 been kept, the factor would still be
  // 1.
  EXPECT_EQ(launch.SpeedLimitFactor(), 0) << "a new flight begins without the old landing";
  EXPECT_FALSE(launch.IsExpired());
}

TEST(Assists, ALaunchedVehicleFliesFasterThanItDrives) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  // 25 ahead is more than twice the 12 that the vehicle reaches by driving, so the speed limit
  // would show at once.
  vehicle.Vehicle->AddComponentOf<LaunchVelocity>().Start({0, 8, 25});
  world.Run(1);
  EXPECT_NEAR(vehicle.Speed(), 25, 1.5f);
  EXPECT_GT(vehicle.Position().Y, 2);
  // Ten seconds in all: by then the launch is over and its component gone, and as no key is down
  // the vehicle has to stand still.
  world.Run(9);
  EXPECT_FALSE(vehicle.Vehicle->HasComponentOf<LaunchVelocity>());
  EXPECT_LT(vehicle.Speed(), 0.1f);
}

TEST(Assists, EveryVehicleThatFallsTiltedGetsBackOnItsTracks) {
  BattleWorld world;
  world.LevelGround();
  std::vector<BattleVehicle> vehicles;
  for (Vector3 tilt : {Vector3(0, 0, 5), {0, 0, -25}, {0, 0, 70}, {0, 0, -80}, {20, 0, 0}, {-60, 0, 10}, {80, 0, 0}}) {
    bool isOwn = vehicles.empty();  // others look less often at the ground
    // 15 apart, so that vehicles which tip over do not lean on each other.
    BattleVehicle vehicle = world.Add({.Position = {vehicles.size() * 15.0f, 0, 0}, .IsOwn = isOwn});
    // Lifted first, because a hull tilted by up to 80 degrees would otherwise begin inside the
    // ground.
    vehicle.Body().SetPosition(vehicle.Position() + Vector3(0, 2.5f, 0));
    vehicle.Body().SetRotation(Quaternion::Euler(tilt));
    vehicles.push_back(vehicle);
  }
  world.Run(5);
  for (const BattleVehicle& vehicle : vehicles) {
    // The upward axis is within about 2.6 degrees of the vertical.
    EXPECT_GT(vehicle.Body().GetTransform()->Up().Y, 0.999f) << vehicle.Position().X;
    EXPECT_LT(vehicle.Body().Velocity().Magnitude(), 0.05f);
  }
}

TEST(Assists, TurnAwayFromACorner) {
  for (float side : {-1.0f, 1.0f}) {
    BattleWorld world;
    world.LevelGround();
    // The block is 20 wide, so its near face is at 11.3 - 10 = 1.3, while the hull reaches to 1.5.
    // It covers 20 to 30 along Z.
    world.Ground({side * 11.3f, 5, 25}, {20, 10, 10});  // stands 20 cm into the way of one track
    BattleVehicle vehicle = world.Add({.IsOwn = true});
    Press(KeyCode::W);
    world.Run(5);
    EXPECT_GT(vehicle.Position().Z, 30) << "it has slipped past the corner";
    // The product is negative when the vehicle has moved away from the block, whichever side that
    // is on.
    EXPECT_LT(vehicle.Position().X * side, 0);
  }
}

TEST(Assists, BadNumbersAreReplacedAndTheVehicleDrivesOn) {
  const float bad = std::numeric_limits<float>::quiet_NaN();
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  auto& speed = vehicle.Vehicle->GetComponentOf<SpeedConfigComponent>();
  auto& handling = vehicle.Vehicle->GetComponentOf<HandlingConfigComponent>();
  // NaN, a negative number and infinity together, since each needs a different check to be
  // noticed.
  speed.MaxSpeed = bad;
  speed.Acceleration = -1;
  handling.SideGrip = Mathf::Infinity;
  handling.TurnAcceleration = bad;
  Press(KeyCode::W);
  world.Run(1);
  // A frame without duration in the middle of the drive must not disturb what has been mended.
  world.Frame(0);
  world.Run(2);
  EXPECT_GT(vehicle.Speed(), 11);
  // The replacement is written back to the component, so whoever reads it later gets a usable
  // number.
  EXPECT_EQ(speed.MaxSpeed, 12);

  ChassisConfigComponent chassis;
  chassis.TrackWidth = bad;
  chassis.RaysPerTrack = 1;
  chassis.MaxRayLength = 1;
  // Each length is fine by itself, but a rest length of 3 does not fit on a ray of 1, so the two
  // have to be checked together.
  chassis.RestLength = 3;
  chassis.Mend();
  EXPECT_EQ(chassis.RaysPerTrack, 5);
  EXPECT_LT(chassis.RestLength, chassis.MaxRayLength);
}

TEST(Assists, LimitsFollowTheirTargetsAtTheirRates) {
  LimitStepper limit(1, 10, 0, 0);
  limit.Reset(12);
  limit.Target = 13;
  // The limit rises by 1 a second: 12 + 0.5. The next step would reach 14.5 and stops at the
  // target.
  EXPECT_FLOAT_EQ(limit.Step(0.5f), 12.5f);
  EXPECT_FLOAT_EQ(limit.Step(2), 13);
  limit.Target = 6;
  // It falls by 10 a second: 13 - 5 = 8. The next step would reach 3 and stops at 6.
  EXPECT_FLOAT_EQ(limit.Step(0.5f), 8);
  EXPECT_FLOAT_EQ(limit.Step(0.5f), 6);
}

TEST(SpeedRamp, ClimbsWithInputAndDropsWithoutIt) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  // The reference follows the ramp through the whole test, so each expectation starts from the
  // value of the one before.
  auto& ramp = vehicle.Vehicle->GetComponentOf<SpeedRampComponent>();
  Press(KeyCode::W);
  world.Run(1);
  EXPECT_NEAR(ramp.Current, 0.4f, 0.02f);  // 0.8 in 2 s
  world.Run(2);
  // Three seconds at 0.4 a second would make 1.2, so the demand is held at its limit.
  EXPECT_FLOAT_EQ(ramp.Current, 0.8f);
  vehicle.Vehicle->GetComponentOf<RampModeComponent>().Requested = true;
  world.Run(0.8f);
  // Still the old limit 0.8 s after the request, because the raised one has to wait.
  EXPECT_FLOAT_EQ(ramp.Current, 0.8f);
  world.Run(1.5f);
  EXPECT_FLOAT_EQ(ramp.Current, 1);  // the raised limit, a second later
  Release(KeyCode::W);
  Press(KeyCode::D);
  vehicle.Vehicle->GetComponentOf<RampModeComponent>().Requested = false;
  world.Run(2);
  // Turning on the spot demands half, also when the demand comes down from 1.
  EXPECT_FLOAT_EQ(ramp.Current, 0.5f);
  Release(KeyCode::D);
  world.Run(0.05f);
  // Drops to 0 at once. At the rate of the climb, 0.5 would take more than a second.
  EXPECT_EQ(ramp.Current, 0);
}
