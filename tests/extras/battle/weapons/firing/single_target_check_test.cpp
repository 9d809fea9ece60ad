/*
 * Checks that a weapon for one target accepts an empty list or itself alone, and that the error
 * for other lists reaches the caller through ScheduleEvent().
 */
#include "extras/battle/weapons/firing/single_target_check.h"

#include <gtest/gtest.h>

#include "support/battle_world.h"

using namespace game;

TEST(SingleTargetCheckTest, AWeaponForOneTargetThrowsForOtherTargets) {
  test::BattleWorld world;
  const test::BattleVehicle own = world.Add({.IsOwn = true});
  SingleTargetCheck check;
  EXPECT_NO_THROW(own.Weapon->ScheduleEvent(check));
  check.Targets = {own.Weapon->Share()};
  EXPECT_NO_THROW(own.Weapon->ScheduleEvent(check));
  check.Targets = {own.Vehicle->Share()};
  EXPECT_THROW(own.Weapon->ScheduleEvent(check), InvalidOperationError);
  // Both entries are the target that was accepted above, so their number alone causes the error.
  check.Targets = {own.Weapon->Share(), own.Weapon->Share()};
  EXPECT_THROW(own.Weapon->ScheduleEvent(check), InvalidOperationError);
}
