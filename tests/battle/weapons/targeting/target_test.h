/*
 * Sets up the scene that the target selection tests share: the player's weapon with its range and
 * fan of rays, and an enemy 12 m ahead on another side. The weapon gets no TargetSelectionSettings
 * here, so a test that wants targets to be selected while the world runs must call Select first.
 */
#pragma once

#include <gtest/gtest.h>

#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/weapon_test.h"

namespace game {

/// The player's weapon, with an enemy in front of it.
struct TargetSelectionTest : WeaponTest<TargetUpdateEvent> {
  TargetSelectionTest() {
    own = world.Add({.IsOwn = true});
    enemy = world.Add({.Position = {0, 0, 12}, .Side = 2});
    Give<BarrelShotSettings>(own.Weapon, [](auto& aim) { aim.Range = 50; });
    Give<TwoSidedFanSettings>(own.Weapon, [](auto& fan) { fan.FirstAngle = 6, fan.FirstCount = 3; });
  }
  void Select(float interval, bool selectsSurface = false) {
    Give<TargetSelectionSettings>(own.Weapon,
                                  [=](auto& s) { s.Interval = interval, s.SelectsSurface = selectsSurface; });
  }
  // The way is added to the present position, so a move by {30, 0, 0} is undone by one of {-30, 0,
  // 0}.
  void Move(const Vector3& way) { enemy.Body().SetPosition(enemy.Position() + way); }
  bool HasTarget() const { return own.Weapon->HasComponentOf<CurrentTarget>(); }

  test::BattleVehicle own, enemy;
};

}  // namespace game
