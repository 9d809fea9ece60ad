/*
 * Presses the fire key and compares the log of single frames, for a weapon with a cooldown and for
 * one that also has a gauge. Setting the cooldown to 0 by hand replaces the wait between shots.
 */
#include "battle/weapons/firing/fire_input.h"

#include <gtest/gtest.h>

#include "battle/vehicle/sync/movement.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_test.h"
#include "model/vehicle/weapon_state.h"
#include "platform/machine/testing.h"

using namespace game;

TEST_F(FireInputTest, AnOrdinaryWeaponFiresWheneverItsCooldownHasEnded) {
  AddPause();
  EXPECT_EQ(LogOfFrame(), "");
  Press(KeyCode::Space);
  EXPECT_EQ(LogOfFrame(), "Ffp");
  EXPECT_EQ(LogOfFrame(), "");
  Cooldown().Value = 0;
  EXPECT_EQ(LogOfFrame(), "Ffp");
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(LogOfFrame(), "");
}

TEST_F(FireInputTest, AContinuousWeaponFiresWhileItsGaugeIsBelowTheLimit) {
  AddPause();
  AddValue<WeaponGaugeValue>(1);
  AddValue<WeaponGaugeLimit>(1);
  Press(KeyCode::Space);
  world.Frame();
  Cooldown().Value = 0;
  EXPECT_EQ(LogOfFrame(), "Ffps");
  // The limit itself still allows fire: a gauge of 1 passed above, and 1.01 does not. The cooldown
  // is cleared again so that only the gauge can stop the shot.
  own.Weapon->GetComponentOf<WeaponGaugeValue>().Value = 1.01f;
  Cooldown().Value = 0;
  EXPECT_EQ(LogOfFrame(), "");
}

TEST_F(FireInputTest, CountsDownThePauseBetweenShots) {
  Cooldown().Value = 1;
  world.Run(0.5f);
  EXPECT_NEAR(Cooldown().Value, 0.5f, 0.02f);
  // The event clears the pause at once, before another frame runs.
  world.Engine().ScheduleEvent(MovementSnappedEvent(), *own.Vehicle);
  EXPECT_EQ(Cooldown().Value, 0);
}
