/*
 * Holds the fire key on weapons that need readiness, and counts their shots while charge, cooldown
 * and control of the vehicle change. Frames last 0.1 s, so a count of frames gives the time in
 * tenths of a second. The key often stays down across a loss of control, so a shot afterwards
 * needs no new press.
 */
#include <gtest/gtest.h>

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/firing/firing_test.h"
#include "battle/weapons/weapon_test.h"
#include "model/groups.h"
#include "platform/machine/testing.h"

using namespace game;

namespace {

using ChargedFireTest = FiringTest;

}  // namespace

TEST_F(ChargedFireTest, AWeaponThatChargesFiresWheneverItIsReady) {
  Give<ReadinessSettings>(weapon, [](auto& settings) { settings.ChargeTime = 0.5f, settings.DrainTime = 0.2f; });
  Give<ShotCooldownSettings>(weapon, [](auto& settings) { settings.Seconds = 0.1f; });
  auto& readiness = Give<WeaponReadiness>(weapon, [](auto&) {});
  Press(KeyCode::Space);
  Frames(4);
  // After 0.4 s of a charge time of 0.5 s the weapon is not ready, and the held key must not fire
  // early.
  EXPECT_LT(readiness.Value, 1);
  EXPECT_EQ(Shots(), 0u);
  Frames(6);
  EXPECT_EQ(Shots(), 1u);
  EXPECT_LT(readiness.Value, 1) << "it loads though the key is held";
  Frames(10);
  EXPECT_EQ(Shots(), 2u);
  Release(KeyCode::Space);
  Frames(20);
  EXPECT_EQ(Shots(), 2u);
  EXPECT_GE(readiness.Value, 1);
}

TEST_F(ChargedFireTest, DoesNotFireWithoutControlOrFocus) {
  Give<WeaponReadiness>(weapon, [](auto& readiness) { readiness.Value = 1; });
  Frames(2);
  // Either component may mark a loaded weapon at this point, so the test accepts both.
  ASSERT_TRUE(weapon->HasComponentOf<ReadyToFireState>() || weapon->HasComponentOf<TimestampedFlagComponent>());
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  Press(KeyCode::Space);
  Frames(5);
  EXPECT_EQ(Shots(), 0u);
  own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  // Set before the next frame, or the held key would fire at once. Two frames leave 0.05 s of the
  // pause, and the third ends it.
  weapon->GetComponentOf<ShotCooldown>().Value = 0.25f;
  Frames(2);
  EXPECT_EQ(Shots(), 0u) << "the last shot was too recent";
  Frames(3);
  EXPECT_EQ(Shots(), 1u);
}

TEST_F(ChargedFireTest, AShotThatWaitsForItsPauseIsCancelledWithoutControl) {
  Give<WeaponReadiness>(weapon, [](auto& readiness) { readiness.Value = 1; });
  weapon->GetComponentOf<ShotCooldown>().Value = 1;
  Press(KeyCode::Space);
  Frames(3);
  // This component shows that the shot has been accepted and waits for the cooldown. Without it,
  // the count of zero below could also mean that no shot was ever requested.
  ASSERT_TRUE(weapon->HasComponentOf<TimestampedValueComponent>());
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  Frames(10);
  EXPECT_EQ(Shots(), 0u);
  own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  Frames(2);
  EXPECT_EQ(Shots(), 1u);
}

TEST_F(ChargedFireTest, BothGunsOfAVehicleFire) {
  IEntity& second = world.Engine().CreateEntity("Second gun");
  second.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  Give<WeaponKindComponent>(&second, [](auto& kind) { kind.Kind = 1; });
  for (IEntity* gun : {weapon, &second}) {
    Give<WeaponReadiness>(gun, [](auto& readiness) { readiness.Value = 1; });
    // The pause of 10 s is far longer than the 0.6 s of the test, so neither gun can fire twice
    // and two shots mean one from each.
    Give<ShotCooldownSettings>(gun, [](auto& settings) { settings.Seconds = 10; });
  }
  Press(KeyCode::Space);
  Frames(6);
  EXPECT_EQ(Shots(), 2u);
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_TRUE(weapon->HasComponentOf<ResetState>() && second.HasComponentOf<ResetState>());
}

TEST_F(ChargedFireTest, AWeaponAddedToADrivenVehicleIsNotOnStandby) {
  Give<WeaponReadiness>(weapon, [](auto&) {});
  // Standby is decided when the readiness is added, from the control that the vehicle has at that
  // moment. Later the return of control alone ends it, with no frame in between.
  EXPECT_FALSE(weapon->HasComponentOf<StandbyState>());
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  weapon->RemoveComponentOf<WeaponReadiness>();
  Give<WeaponReadiness>(weapon, [](auto&) {});
  EXPECT_TRUE(weapon->HasComponentOf<StandbyState>());
  own.Vehicle->AddComponentOf<ControlEnabledComponent>();
  EXPECT_FALSE(weapon->HasComponentOf<StandbyState>());
}
