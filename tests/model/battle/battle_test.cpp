/*
 * Checks that a GravityComponent of magnitude 3 turns the gravity to (0, -3, 0) while its entity
 * exists, and that deleting the entity brings back the value read beforehand.
 */
#include "model/battle/battle.h"

#include <gtest/gtest.h>

#include "platform/physics/physics.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleWorld;

TEST(Battle, TheGravityOfABattleEndsWithIt) {
  BattleWorld world;
  const Vector3 usual = Physics::Gravity();
  IEntity& battle = world.Engine().CreateEntity("Thing");
  battle.AddComponentOf<GravityComponent>([](auto& gravity) { gravity.Magnitude = 3; });
  EXPECT_EQ(Physics::Gravity(), Vector3(0, -3, 0));
  world.Engine().DeleteEntity(battle);
  EXPECT_EQ(Physics::Gravity(), usual);
}
