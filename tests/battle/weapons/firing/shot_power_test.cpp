/*
 * Checks how the strength of a shot follows from the weapon's impulse and charge, through a press
 * of the key, a fire event sent by hand and the release.
 */
#include "battle/weapons/firing/shot_power.h"

#include <gtest/gtest.h>

#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/trigger_test.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/weapon_settings.h"
#include "platform/machine/testing.h"

using namespace game;

namespace {

using ShotPowerTest = FireInputTest;

}  // namespace

TEST_F(ShotPowerTest, TheStrengthOfAWeaponDependsOnItsCharge) {
  own.Weapon->AddComponentOf<ImpactStrength>([](auto& impact) { impact.Impulse = 4; });
  ShotPower& power = own.Weapon->AddComponentOf<ShotPower>();
  AddValue<WeaponCharge>(0.5f);
  Cooldown().Value = 10;  // prevents the weapon from firing on its own
  Press(KeyCode::Space);
  world.Frame();
  // An impulse of 4 at a charge of 0.5 gives 2.
  EXPECT_EQ(power.Value, 2);
  own.Weapon->ScheduleEvent(*std::make_unique<FireEvent>());
  // The event takes effect at once, with no frame run in between.
  EXPECT_EQ(power.Value, 0.5f);
  Release(KeyCode::Space);
  world.Frame();
  EXPECT_EQ(power.Value, 0);
}
