#include "battle/weapons/firing/trigger_state.h"

#include <gtest/gtest.h>

#include "battle/weapons/firing/trigger_test.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "platform/machine/testing.h"

using namespace game;

namespace {

using TriggerStateTest = FireInputTest;

}  // namespace

TEST_F(TriggerStateTest, AWeaponForOneTargetRefusesOthers) {
  SingleTargetCheck check;
  EXPECT_NO_THROW(own.Weapon->ScheduleEvent(check));
  check.Targets = {own.Weapon->Share()};
  EXPECT_NO_THROW(own.Weapon->ScheduleEvent(check));
  check.Targets = {own.Vehicle->Share()};
  EXPECT_THROW(own.Weapon->ScheduleEvent(check), InvalidOperationError);
  check.Targets = {own.Weapon->Share(), own.Weapon->Share()};
  EXPECT_THROW(own.Weapon->ScheduleEvent(check), InvalidOperationError);
}

TEST_F(TriggerStateTest, AKeyHeldForOneFrameGivesAShot) {
  AddValue<WeaponCharge>(1);
  Press(KeyCode::Space);
  EXPECT_EQ(LogOfFrame(), "Ffp");
  Release(KeyCode::Space);
  EXPECT_EQ(LogOfFrame(), "");
}
