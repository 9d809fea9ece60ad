/*
 * Targets from the vehicle's body instead of a turret, and checks which vehicles around it are
 * found and at which angles.
 */
#include "battle/weapons/firing/body_pose_shot.h"

#include <gtest/gtest.h>

#include "battle/weapons/weapon_test.h"

using namespace game;

namespace {

using BodyPoseShotTest = WeaponTest<>;

}  // namespace

TEST_F(BodyPoseShotTest, ShootsFromItsBodyAtAllEnemiesAround) {
  IEntity* shooter = world.Add({}).Vehicle;
  world.Add({.Position = {0, 0, 20}, .Side = 2});
  world.Add({.Position = {0, 0, -20}, .Side = 2});
  // This one is on the shooter's side, and the next is an enemy at 80 m, beyond the range of 40.
  // The angles are in radians, so the enemy behind is at pi.
  world.Add({.Position = {20, 0, 0}});
  world.Add({.Position = {0, 0, 80}, .Side = 2});
  Give<BodyPoseShotSettings>(shooter, [](auto& settings) { settings.Range = 40; });
  shooter->AddComponent(std::make_shared<RayTargeting>(*shooter));
  const TargetingData& data = Target(shooter);
  ASSERT_EQ(data.Results.size(), 2u);
  EXPECT_NEAR(data.Results[0]->AngleFromAxis, 0, 0.1f);
  EXPECT_NEAR(data.Results[1]->AngleFromAxis, Mathf::Pi, 0.1f);
  EXPECT_TRUE(data.Results[0]->HasTargetHits() && data.Results[1]->HasTargetHits());
}
