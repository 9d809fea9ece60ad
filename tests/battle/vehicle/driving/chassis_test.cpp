/*
 * Checks the settings that the chassis derives from its components: mended numbers, gradual
 * limits, inertia and the layers its rays can hit. Some tests work on a bare component or limit,
 * others change components of a vehicle in a world and read the result at once. Adding and
 * removing components is what triggers the updates, so the order of these calls matters.
 */
#include "battle/vehicle/driving/chassis.h"

#include <gtest/gtest.h>

#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/vehicle_state.h"
#include "platform/machine/testing.h"
#include "services/math/game_layers.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(Chassis, InvalidNumbersAreReplacedAndTheVehicleKeepsDriving) {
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
  // A frame without any elapsed time must not spoil the state, for example through a division by
  // it.
  world.Frame(0);
  world.Run(2);
  EXPECT_GT(vehicle.Speed(), 11);
  // The invalid value has been replaced in the component itself, not just ignored while driving.
  EXPECT_EQ(speed.MaxSpeed, 12);

  ChassisConfigComponent chassis;
  chassis.TrackWidth = bad;
  chassis.RaysPerTrack = 1;
  chassis.MaxRayLength = 1;
  // The rest length exceeds the longest ray, 3 against 1, and mending must restore the order
  // between them.
  chassis.RestLength = 3;
  chassis.Mend();
  EXPECT_EQ(chassis.RaysPerTrack, 5);
  EXPECT_LT(chassis.RestLength, chassis.MaxRayLength);
}

TEST(Chassis, LimitsApproachTheirTargetsAtTheirRates) {
  // The limit rises by 1 and falls by 10 per second. From 12, half a second gives 12.5, and two
  // more seconds stop at 13. Downwards, 13 - 5 gives 8, and the next step stops at 6 instead of
  // reaching 3.
  LimitStepper limit(1, 10, 0, 0);
  limit.Reset(12);
  limit.Target = 13;
  EXPECT_FLOAT_EQ(limit.Step(0.5f), 12.5f);
  EXPECT_FLOAT_EQ(limit.Step(2), 13);
  limit.Target = 6;
  EXPECT_FLOAT_EQ(limit.Step(0.5f), 8);
  EXPECT_FLOAT_EQ(limit.Step(0.5f), 6);
}

TEST(Chassis, ANewMassAlsoChangesTheInertia) {
  BattleWorld world;
  world.LevelGround();
  const BattleVehicle vehicle = world.Add({});
  const Vector3 before = vehicle.Body().InertiaTensor();
  const float mass = vehicle.Body().Mass();
  // The component is replaced rather than edited, because its arrival is what passes the mass on
  // to the body.
  vehicle.Vehicle->RemoveComponentOf<ChassisMassComponent>();
  vehicle.Vehicle->AddComponentOf<ChassisMassComponent>([=](auto& heavy) { heavy.Mass = 3 * mass; });
  EXPECT_EQ(vehicle.Body().Mass(), 3 * mass);
  EXPECT_LT(Vector3::Distance(vehicle.Body().InertiaTensor(), before * 3), 1);
}

/// Solid vehicles can stand on other vehicles, ghosts only on the ground. This holds after any number of changes.
TEST(Chassis, SuspensionRaysHitOtherVehiclesUnlessTheirVehicleIsAGhost) {
  BattleWorld world;
  world.LevelGround();
  for (bool isGhost : {false, true}) {
    const BattleVehicle vehicle = world.Add({.IsGhost = isGhost});
    const auto mask = [&] { return vehicle.Vehicle->GetComponentOf<TracksComponent>().Left.Rays[0].LayerMask; };
    const auto expected = [&] {
      return vehicle.Vehicle->HasComponentOf<GhostComponent>() ? LayerMasks::Ground : LayerMasks::GroundAndVehicles;
    };
    EXPECT_EQ(mask(), expected());
    // The second round shows that the mask still follows after the ghost state has come and gone
    // once.
    for (int life = 0; life < 2; ++life) {
      vehicle.Vehicle->AddComponentIfAbsent<GhostComponent>();
      EXPECT_EQ(mask(), LayerMasks::Ground);
      vehicle.Vehicle->RemoveComponentOf<GhostComponent>();
      EXPECT_EQ(mask(), LayerMasks::GroundAndVehicles);
    }
    // The shared reference keeps the component alive while it is removed, so the very same one can
    // be put back.
    const auto mass = vehicle.Vehicle->ShareComponentOf<ChassisMassComponent>();
    vehicle.Vehicle->RemoveComponentOf<ChassisMassComponent>();
    vehicle.Vehicle->AddComponent(mass);
    EXPECT_EQ(mask(), LayerMasks::GroundAndVehicles);
  }
}
