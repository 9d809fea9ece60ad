/*
 * Checks how a charge fills, drains and is spent, and how the vehicle named as its owner shows
 * this with markers for a full, a partly filled and a draining charge. The tests give an entity
 * its rates and a charge, then run time or send events and compare the value. Whether the weapon
 * fires is read from its state components and from the log of FireInputTest.
 */
#include "battle/weapons/firing/weapon_charge.h"

#include <gtest/gtest.h>

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/trigger_test.h"
#include "platform/machine/testing.h"

using namespace game;

namespace {

using WeaponChargeTest = FireInputTest;

}  // namespace

TEST_F(WeaponChargeTest, AChargedWeaponFiresUntilItIsEmpty) {
  // The markers checked below are set on this owner, not on the weapon.
  own.Weapon->AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = own.Vehicle->Share(); });
  own.Weapon->AddComponentOf<ChargeFillRate>([](auto& settings) { settings.Rate = 0.5f; });
  own.Weapon->AddComponentOf<ChargeDrainRate>([](auto& settings) { settings.Rate = 2; });
  AddValue<WeaponCharge>(0.95f);
  WeaponCharge& charge = own.Weapon->GetComponentOf<WeaponCharge>();
  // 0.2 s at a rate of 0.5 adds 0.1, so 0.95 would become 1.05 and has to stop at 1.
  world.Run(0.2f);
  EXPECT_EQ(charge.Value, 1);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeFullMarker>());

  Press(KeyCode::Space);
  // Drops the letters of the run above, so that the next check sees just this press.
  TriggerLogSystem::Take();
  world.Run(0.1f);
  EXPECT_NE(TriggerLogSystem::Take(), "");
  EXPECT_TRUE(own.Weapon->HasComponentOf<TriggerFiringState>());
  EXPECT_FALSE(own.Weapon->HasComponentOf<IdleState>());
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeCycleMarker>());
  EXPECT_FALSE(own.Vehicle->HasComponentOf<ChargeFullMarker>());
  // 0.1 s at a drain rate of 2 takes 0.2, which leaves about 0.8.
  EXPECT_LT(charge.Value, 0.9f);

  // Empties the weapon while the key is still down; one frame must be enough to make it idle.
  charge.Value = 0;
  world.Frame();
  EXPECT_TRUE(own.Weapon->HasComponentOf<IdleState>());
  Release(KeyCode::Space);
  world.Run(1);
  EXPECT_EQ(LogOfFrame(), "");
  // One second at a rate of 0.5 fills half; the tolerance leaves room for the extra frame.
  EXPECT_NEAR(charge.Value, 0.5f, 0.05f);
  Press(KeyCode::Space);
  // Control is lost after the press but before the frame that would handle it.
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(LogOfFrame(), "") << "it may not fire";
  EXPECT_FALSE(own.Weapon->HasComponentOf<TriggerFiringState>()) << "and must not look as if it fired";
}

TEST_F(WeaponChargeTest, AVehicleIsNoLongerChargedWhenItsWeaponIsRemoved) {
  IEntity& second = world.Engine().CreateEntity("SecondWeapon");
  second.AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = own.Vehicle->Share(); });
  second.AddComponentOf<StreamChargeRates>([](auto&) {});
  second.AddComponentOf<WeaponCharge>([](auto& charge) { charge.Value = 1; });
  // No frame runs between the changes and the checks here: the marker has to come with the charge
  // and go with the entity.
  ASSERT_TRUE(own.Vehicle->HasComponentOf<ChargeFullMarker>());
  world.Engine().DeleteEntity(second);
  EXPECT_FALSE(own.Vehicle->HasComponentOf<ChargeFullMarker>());
}

TEST_F(WeaponChargeTest, AWeaponStopsFiringWhenThePlayerNoLongerDrives) {
  AddValue<WeaponCharge>(1);
  Press(KeyCode::Space);
  world.Run(0.1f);
  ASSERT_TRUE(own.Weapon->HasComponentOf<TriggerFiringState>());
  own.Vehicle->RemoveComponentOf<DriveInputComponent>();
  // The state ends together with the driver's component, although the key is still down and no
  // frame has run.
  EXPECT_FALSE(own.Weapon->HasComponentOf<TriggerFiringState>());
}

TEST_F(WeaponChargeTest, AStreamWeaponFillsAndEmptiesByItsOwnRates) {
  own.Weapon->AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = own.Vehicle->Share(); });
  // One component holds both rates here, in place of ChargeFillRate and ChargeDrainRate.
  own.Weapon->AddComponentOf<StreamChargeRates>([](auto& rates) {
    rates.FillRate = 0.5f;
    rates.DrainRate = 2;
  });
  AddValue<WeaponCharge>(0.5f);
  WeaponCharge& charge = own.Weapon->GetComponentOf<WeaponCharge>();
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeNotFullMarker>());
  // The missing 0.5 takes 1 s at a rate of 0.5; the rest of the time checks that the value stops
  // at 1.
  world.Run(1.1f);
  EXPECT_EQ(charge.Value, 1);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeFullMarker>());
  Press(KeyCode::Space);
  world.Frame();
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeCycleMarker>());
  // 0.25 s at a rate of 2 drains 0.5. The frame above drains a little more, which the tolerance
  // allows for.
  world.Run(0.25f);
  EXPECT_NEAR(charge.Value, 0.5f, 0.05f);
}

TEST_F(WeaponChargeTest, ChargesStayWithinTheirBounds) {
  struct Case {
    float Value, Share, Expected;
  };
  // A reserve of 0.3 caps the charge at 1 - 0.3 = 0.7: 0.9 is cut to 0.7, and 0.5 is already below
  // the cap and stays.
  for (const Case& now : {Case{0.9f, 0.3f, 0.7f}, Case{0.5f, 0.3f, 0.5f}}) {
    IEntity& weapon = world.Engine().CreateEntity("Reserve");
    weapon.AddComponentOf<WeaponCharge>([&](auto& charge) { charge.Value = now.Value; });
    weapon.AddComponentOf<ChargeReserve>([&](auto& settings) { settings.Share = now.Share; });
    EXPECT_FLOAT_EQ(weapon.GetComponentOf<WeaponCharge>().Value, now.Expected);
  }

  IEntity& module = world.Engine().CreateEntity("Module");
  module.AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = own.Vehicle->Share(); });
  module.AddComponentOf<WeaponCharge>([](auto& charge) { charge.Value = 1; });
  module.AddComponentOf<ModuleChargeRate>([](auto& settings) { settings.Rate = 0.1f; });
  module.AddComponentOf<ModuleChargeCost>([](auto& settings) { settings.Cost = 0.3f; });
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeFullMarker>());
  // A shot takes the cost of 0.3 at once, from 1 to 0.7, and the signal below takes it again, down
  // to 0.4.
  module.ScheduleEvent(*std::make_unique<FireEvent>());
  EXPECT_FLOAT_EQ(module.GetComponentOf<WeaponCharge>().Value, 0.7f);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeNotFullMarker>());

  ActivationSignal used;
  module.ScheduleEvent(used);
  EXPECT_FLOAT_EQ(module.GetComponentOf<WeaponCharge>().Value, 0.4f) << "a key sets it off";
  module.GetComponentOf<WeaponCharge>().Value = 1.0000001f;  // the sum of ten times 0.1
  world.Frame();
  // Compared exactly, because a charge a hair above 1 has to come back to 1 itself.
  EXPECT_EQ(module.GetComponentOf<WeaponCharge>().Value, 1);

  IEntity& store = world.Engine().CreateEntity("Store");
  ChargePool& pool = store.AddComponentOf<ChargePool>([](auto& made) { made.Max = made.Current = 2; });
  // The pool starts full, so any gain would pass its maximum of 2; the negative rate below tests
  // the other end, where it has to stop at 0.
  PoolRegeneration& rate = store.AddComponentOf<PoolRegeneration>([](auto& settings) { settings.Rate = 100; });
  world.Frame();
  EXPECT_EQ(pool.Current, 2);
  rate.Rate = -1000;
  world.Frame();
  EXPECT_EQ(pool.Current, 0);
}
