/*
 * Follows the mark of a vehicle's relation to the player while vehicles join one by one: 0 without
 * a player's vehicle, 1 for the other side, 2 for the same side.
 */
#include "battle/teams/relation_marker.h"

#include <gtest/gtest.h>

#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(RelationMarker, MarksFriendsAndEnemies) {
  BattleWorld world;
  world.LevelGround();
  auto kindOf = [](const BattleVehicle& vehicle) {
    return int(vehicle.Vehicle->GetComponentOf<RelationMarkerComponent>().Kind);
  };
  BattleVehicle first = world.Add({.Position = {-20, 0, 0}, .Side = 2});
  EXPECT_EQ(kindOf(first), 0) << "the player has no vehicle yet";
  BattleVehicle own = world.Add({.IsOwn = true});
  // The mark of a vehicle that was there first must change too.
  EXPECT_EQ(kindOf(first), 1) << "the player joins a running battle";
  EXPECT_EQ(kindOf(own), 2);
  EXPECT_EQ(kindOf(world.Add({.Position = {20, 0, 0}, .Side = 1})), 2);
  EXPECT_EQ(kindOf(world.Add({.Position = {40, 0, 0}, .Side = 2})), 1);
}
