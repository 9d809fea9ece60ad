/*
 * Presses and releases the fire key and compares the letters that TriggerLogSystem keeps for one
 * frame: F for the shot, f for the event that follows it and p for its strength. The order of the
 * letters is part of the check.
 */
#include "battle/weapons/firing/trigger_state.h"

#include <gtest/gtest.h>

#include "battle/weapons/firing/trigger_test.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "platform/machine/testing.h"

using namespace game;

namespace {

using TriggerStateTest = FireInputTest;

}  // namespace

TEST_F(TriggerStateTest, AKeyPressOfOneFrameFiresAShot) {
  AddValue<WeaponCharge>(1);
  Press(KeyCode::Space);
  EXPECT_EQ(LogOfFrame(), "Ffp");
  Release(KeyCode::Space);
  EXPECT_EQ(LogOfFrame(), "");
}

TEST_F(TriggerStateTest, AnEmptyWeaponFiresAgainOnlyAfterTheKeyIsReleased) {
  own.Weapon->AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = own.Vehicle->Share(); });
  own.Weapon->AddComponentOf<ChargeFillRate>([](auto& fill) { fill.Rate = 0.1f; });
  own.Weapon->AddComponentOf<ChargeShotCost>([](auto& shot) { shot.Cost = 1; });
  AddValue<WeaponCharge>(1);
  Press(KeyCode::Space);
  EXPECT_EQ(LogOfFrame(), "Ffp");
  // The key stays down here, and none of these frames may bring another shot.
  for (int frame = 0; frame < 10; ++frame) EXPECT_EQ(LogOfFrame(), "");
  Release(KeyCode::Space);
  // The release alone sends nothing.
  EXPECT_EQ(LogOfFrame(), "");
  Press(KeyCode::Space);
  EXPECT_EQ(LogOfFrame(), "Ffp");
}
