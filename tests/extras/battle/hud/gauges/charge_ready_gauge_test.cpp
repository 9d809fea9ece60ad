/*
 * Checks how a module that charges up uses the ammunition gauge, alone and beside a gun on the
 * same vehicle. Shown() gives the value on the gauge, and States() gives what was recorded since
 * its last call, so the order of these calls matters.
 */
#include <gtest/gtest.h>

#include "battle/hud/gauges/ammunition_gauges.h"
#include "battle/hud/gauges/gauge_test.h"
#include "battle/hud/hud_panel.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/world/objects/deploy_placement.h"
#include "framework/entity.h"
#include "model/groups.h"
#include "model/vehicle/weapon_state.h"
#include "platform/machine/input.h"

namespace game {
namespace {

using ChargeReadyGauge = AmmunitionGauges;

TEST_F(ChargeReadyGauge, ReadyModuleFlashesOnce) {
  float& charge = weapon.AddComponentOf<WeaponCharge>().Value;
  weapon.AddComponentOf<NeedsCharge>().Threshold = 0.5f;
  Enter();
  for (float value : {0.4f, 0.8f, 1.0f, 1.0f}) {
    charge = value;
    Frame();
    EXPECT_EQ(Shown(), value);
  }
  // Four frames give a single "+", so a charge that stays at 1.0 does not flash again.
  EXPECT_EQ(States(), "+");
  charge = 0.3f;
  Tap(KeyCode::Space);
  EXPECT_EQ(Shown(), 1) << "the module is not available, and its gauge rests";
  weapon.AddComponentOf<AvailableMarker>();
  Tap(KeyCode::Space);
  EXPECT_EQ(Shown(), 0.3f);
  EXPECT_EQ(States(), "--");
}

TEST_F(ChargeReadyGauge, ModuleOnlyFlashesWhenReadyIfAGunUsesTheGauge) {
  weapon.AddComponentOf<MagazineSettings>().Capacity = 2;
  weapon.AddComponentOf<ShotCooldownSettings>().Seconds = 2;
  Enter();
  IEntity& module = Entity<NeedsCharge>();
  float& charge = module.AddComponentOf<WeaponCharge>().Value;
  module.JoinGroup<VehicleGroupComponent>(*vehicle);
  Frame();
  weapon.GetComponentOf<ShotCooldown>().Value = 1;
  // Called only to clear the record, so that the "+" below belongs to the loop.
  States();
  for (float value : {0.9f, 1.0f, 1.0f}) {
    charge = value;
    Frame();
    // The round with 0.9 tells the two apart: the gauge keeps the gun's value, 1 s of 2 s for a
    // magazine of 2, and ignores the charge.
    EXPECT_EQ(Shown(), 1) << "half of the gun's magazine";
  }
  EXPECT_EQ(States(), "+");
  charge = 0.5f;
  // Without the gun the gauge passes to the module, and its maximum becomes 1.
  World().DeleteEntity(weapon);
  Frame();
  EXPECT_EQ(Shown(), 0.5f);
  EXPECT_EQ(Widget<BattleHudPanel>().SegmentMax(), 1);
}

}  // namespace
}  // namespace game
