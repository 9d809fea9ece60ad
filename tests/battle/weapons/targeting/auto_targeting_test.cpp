/*
 * Checks when a weapon with AutoTargetingSettings gains and loses its TargetLock. The fixture
 * supplies an own weapon and an enemy in front of it. The first test goes through its cases on one
 * weapon, so each step must undo the one before, and the world runs for 0.3 s to let the search
 * happen.
 */
#include <gtest/gtest.h>

#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/targeting/target_exclusions.h"
#include "battle/weapons/targeting/target_test.h"
#include "battle/weapons/weapon_test.h"
#include "model/groups.h"
#include "model/vehicle/companion.h"

using namespace game;

namespace {

using AutoTargetingTest = TargetSelectionTest;

}  // namespace

TEST_F(AutoTargetingTest, AutomaticWeaponsLockOnEnemiesOnly) {
  auto& settings = Give<AutoTargetingSettings>(own.Weapon, [](auto& s) { s.Period = 0.1f; });
  world.Run(0.3f);
  ASSERT_TRUE(own.Weapon->HasComponentOf<TargetLock>());
  EXPECT_EQ(own.Weapon->GetComponentOf<TargetLock>().Target.get(), enemy.Vehicle);
  settings.Period = 0;
  // The lock from the first search is taken off, since otherwise the check below could not tell an
  // old lock from a new one.
  own.Weapon->RemoveComponentOf<TargetLock>();
  Give<TargetExclusions>(own.Weapon, [&](auto& excluded) { excluded.Entities.Add(enemy.Vehicle->Share()); });
  world.Run(0.3f);
  EXPECT_FALSE(own.Weapon->HasComponentOf<TargetLock>());

  own.Weapon->RemoveComponentOf<TargetExclusions>();
  Give<OwnerReferenceComponent>(own.Weapon, [&](auto& owner) { owner.OwnerEntity = enemy.Vehicle->Share(); });
  world.Run(0.3f);
  EXPECT_FALSE(own.Weapon->HasComponentOf<TargetLock>()) << "the ray hits the owner of a drone";

  own.Weapon->RemoveComponentOf<OwnerReferenceComponent>();
  world.Run(0.3f);
  EXPECT_TRUE(own.Weapon->HasComponentOf<TargetLock>());
  own.Weapon->RemoveComponentOf<AutoTargetingSettings>();
  // With the settings gone there is no search that could replace the lock, so losing the
  // TargetMarkerComponent must be enough to end it.
  enemy.Vehicle->RemoveComponentOf<TargetMarkerComponent>();
  world.Run(0.3f);
  EXPECT_FALSE(own.Weapon->HasComponentOf<TargetLock>()) << "the target is gone, and the weapon no longer searches";
}

TEST_F(AutoTargetingTest, TheSettingsCanArriveBeforeTheKind) {
  IEntity& gun = world.Engine().CreateEntity("Gun");
  gun.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  // The settings come before the kind on purpose. The filter has to follow the kind even if it
  // arrives later, or the gun would stop at its first target.
  Give<AutoTargetingSettings>(&gun, [](auto&) {});
  Give<WeaponKindComponent>(&gun, [](auto& kind) { kind.Kind = 2; });
  EXPECT_FALSE(gun.GetComponentOf<RayTargeting>().Filter->StopAtTarget(gun)) << "it pierces, as its kind does";
}
