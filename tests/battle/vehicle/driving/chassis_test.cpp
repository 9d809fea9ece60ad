#include "battle/vehicle/driving/chassis.h"

#include <gtest/gtest.h>

#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(Chassis, BadNumbersAreReplacedAndTheVehicleDrivesOn) {
  const float bad = std::numeric_limits<float>::quiet_NaN();
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.IsOwn = true});
  auto& speed = vehicle.Vehicle->GetComponentOf<SpeedConfigComponent>();
  auto& handling = vehicle.Vehicle->GetComponentOf<HandlingConfigComponent>();
  speed.MaxSpeed = bad;
  speed.Acceleration = -1;
  handling.SideGrip = Mathf::Infinity;
  handling.TurnAcceleration = bad;
  Press(KeyCode::W);
  world.Run(1);
  world.Frame(0);
  world.Run(2);
  EXPECT_GT(vehicle.Speed(), 11);
  EXPECT_EQ(speed.MaxSpeed, 12);

  ChassisConfigComponent chassis;
  chassis.TrackWidth = bad;
  chassis.RaysPerTrack = 1;
  chassis.MaxRayLength = 1;
  chassis.RestLength = 3;
  chassis.Mend();
  EXPECT_EQ(chassis.RaysPerTrack, 5);
  EXPECT_LT(chassis.RestLength, chassis.MaxRayLength);
}

TEST(Chassis, LimitsFollowTheirTargetsAtTheirRates) {
  LimitStepper limit(1, 10, 0, 0);
  limit.Reset(12);
  limit.Target = 13;
  EXPECT_FLOAT_EQ(limit.Step(0.5f), 12.5f);
  EXPECT_FLOAT_EQ(limit.Step(2), 13);
  limit.Target = 6;
  EXPECT_FLOAT_EQ(limit.Step(0.5f), 8);
  EXPECT_FLOAT_EQ(limit.Step(0.5f), 6);
}
