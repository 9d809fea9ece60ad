/*
 * Checks that contacts leave vehicles in a usable state: upright after a tilted landing, past a
 * wall corner instead of stuck at it, and apart after one of them is wrecked. Each test places
 * vehicles in a battle world, lets time pass and looks at the resulting pose or body settings.
 */
#include "battle/vehicle/contacts/vehicle_contacts.h"

#include <gtest/gtest.h>

#include "battle/vehicle/vehicle_state.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(VehicleContacts, VehiclesThatLandTiltedGetBackOnTheirTracks) {
  BattleWorld world;
  world.LevelGround();
  std::vector<BattleVehicle> vehicles;
  for (Vector3 tilt : {Vector3(0, 0, 5), {0, 0, -25}, {0, 0, 70}, {0, 0, -80}, {20, 0, 0}, {-60, 0, 10}, {80, 0, 0}}) {
    bool isOwn = vehicles.empty();  // vehicles of other players cast their suspension rays less often
    BattleVehicle vehicle = world.Add({.Position = {vehicles.size() * 15.0f, 0, 0}, .IsOwn = isOwn});
    vehicle.Body().SetPosition(vehicle.Position() + Vector3(0, 2.5f, 0));
    vehicle.Body().SetRotation(Quaternion::Euler(tilt));
    vehicles.push_back(vehicle);
  }
  world.Run(5);
  for (const BattleVehicle& vehicle : vehicles) {
    // An upward component of 0.999 allows a tilt of about 2.5 degrees.
    EXPECT_GT(vehicle.Body().GetTransform()->Up().Y, 0.999f) << vehicle.Position().X;
    EXPECT_LT(vehicle.Body().Velocity().Magnitude(), 0.05f);
  }
}

TEST(VehicleContacts, VehiclesTurnAwayFromTheCornerOfAWall) {
  for (float side : {-1.0f, 1.0f}) {
    BattleWorld world;
    world.LevelGround();
    // The wall's inner side is at 11.3 - 10 = 1.3 m from the middle, and it reaches from 20 to 30
    // along Z.
    world.Ground({side * 11.3f, 5, 25}, {20, 10, 10});  // 20 cm of the wall are in the way of one track
    BattleVehicle vehicle = world.Add({.IsOwn = true});
    Press(KeyCode::W);
    world.Run(5);
    EXPECT_GT(vehicle.Position().Z, 30) << "it has slipped past the corner";
    // The product is negative when the vehicle has moved to the side away from the wall.
    EXPECT_LT(vehicle.Position().X * side, 0);
  }
}

TEST(VehicleContacts, AWreckIsPushedOutOfOverlappingVehicles) {
  BattleWorld world;
  world.LevelGround();
  const BattleVehicle vehicle = world.Add({.IsOwn = true}), other = world.Add({.Position = {0, 0, 4}});
  other.Vehicle->AddComponentIfAbsent<CollidableVehicleComponent>();
  // Waits at most 20 frames of 0.02 s for the limit to drop to 0, which shows that the vehicles'
  // contact is being handled.
  for (int step = 0; step < 20 && vehicle.Body().MaxDepenetrationVelocity > 0; ++step) world.Frame(0.02f);
  ASSERT_EQ(vehicle.Body().MaxDepenetrationVelocity, 0) << "they push each other";
  vehicle.Vehicle->AddComponentOf<DestroyedComponent>();
  world.Run(0.1f);
  EXPECT_EQ(vehicle.Body().MaxDepenetrationVelocity, 5);
}
