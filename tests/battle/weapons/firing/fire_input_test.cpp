#include <gtest/gtest.h>

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/recoil.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/trigger_state.h"
#include "battle/weapons/firing/weapon_charge.h"
#include "battle/weapons/weapon_settings.h"
#include "battle/weapons/weapon_state.h"
#include "battle/world/objects/ability_activation.h"
#include "framework/system.h"
#include "model/groups.h"
#include "platform/machine/testing.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

/// Writes down what weapons and abilities are told.
struct TriggerLogSystem : EntityLookup {
  struct WeaponNode : Node {
    Has<WeaponKindComponent> Weapon;
  };
  struct VehicleNode : Node {
    Has<DriveInputComponent> Driver;
  };
  struct AbilityNode : Node {
    Has<ActivationDelay> Settings;
  };
  TriggerLogSystem() {
    On<&TriggerLogSystem::Fire>();
    On<&TriggerLogSystem::Follow>();
    On<&TriggerLogSystem::Sustain>();
    On<&TriggerLogSystem::Activate>();
    On<&TriggerLogSystem::Act>();
    On<&TriggerLogSystem::ActLater>();
  }
  void Fire(FireEvent&, WeaponNode&) { Log += 'F'; }
  void Follow(FireFollowEvent&, WeaponNode&) { Log += 'f'; }
  void Sustain(FireSustainEvent&, WeaponNode&) { Log += 's'; }
  void Activate(ActivationSignal&, AbilityNode&) { Log += 'A'; }
  void Act(ActionPairSignal&, VehicleNode&, AbilityNode&) { Log += 'P'; }
  void ActLater(DelayedActionSignal&, VehicleNode&, AbilityNode&) { Log += 'D'; }
  static inline std::string Log;
  static std::string Take() { return std::exchange(Log, {}); }
};

class FireInputTest : public testing::Test {
 protected:
  FireInputTest() {
    TriggerLogSystem::Log.clear();
    world.LevelGround();
    own = world.Add({.IsOwn = true});
    world.Frame();
  }
  ShotCooldown& Cooldown() { return own.Weapon->GetComponentOf<ShotCooldown>(); }
  template <class T>
  void AddValue(float value) {
    own.Weapon->AddComponentOf<T>([=](T& component) { component.Value = value; });
  }
  std::string LogOfFrame() {
    TriggerLogSystem::Take();
    world.Frame();
    return TriggerLogSystem::Take();
  }

  BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<TriggerLogSystem>(); }};
  BattleVehicle own;
};

}  // namespace

TEST_F(FireInputTest, ThePlainWeaponFiresWheneverItHasCooledDown) {
  EXPECT_EQ(LogOfFrame(), "");
  Press(KeyCode::Space);
  EXPECT_EQ(LogOfFrame(), "Ff");
  Cooldown().Value = 0.5f;
  EXPECT_EQ(LogOfFrame(), "");
  Cooldown().Value = 0;
  EXPECT_EQ(LogOfFrame(), "Ff");
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(LogOfFrame(), "");
}

TEST_F(FireInputTest, ASustainedWeaponFiresWhileItsGaugeAllows) {
  AddValue<WeaponGaugeValue>(1);
  AddValue<WeaponGaugeLimit>(1);
  Press(KeyCode::Space);
  world.Frame();
  Cooldown().Value = 0;
  EXPECT_EQ(LogOfFrame(), "Ffs");
  own.Weapon->GetComponentOf<WeaponGaugeValue>().Value = 1.01f;
  EXPECT_EQ(LogOfFrame(), "");
}

TEST_F(FireInputTest, AChargedWeaponFiresUntilItIsEmpty) {
  own.Weapon->AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = own.Vehicle->Share(); });
  own.Weapon->AddComponentOf<ChargeFillRate>([](auto& settings) { settings.Rate = 0.5f; });
  own.Weapon->AddComponentOf<ChargeDrainRate>([](auto& settings) { settings.Rate = 2; });
  AddValue<WeaponCharge>(0.95f);
  WeaponCharge& charge = own.Weapon->GetComponentOf<WeaponCharge>();
  world.Run(0.2f);
  EXPECT_EQ(charge.Value, 1);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeFullMarker>());

  Press(KeyCode::Space);
  TriggerLogSystem::Take();
  world.Run(0.1f);
  EXPECT_NE(TriggerLogSystem::Take(), "");
  EXPECT_TRUE(own.Weapon->HasComponentOf<TriggerFiringState>());
  EXPECT_FALSE(own.Weapon->HasComponentOf<IdleState>());
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeCycleMarker>());
  EXPECT_FALSE(own.Vehicle->HasComponentOf<ChargeFullMarker>());
  EXPECT_LT(charge.Value, 0.9f);

  charge.Value = 0;
  world.Frame();
  EXPECT_TRUE(own.Weapon->HasComponentOf<IdleState>());
  Release(KeyCode::Space);
  world.Run(1);
  EXPECT_EQ(LogOfFrame(), "");
  EXPECT_NEAR(charge.Value, 0.5f, 0.05f);
  Press(KeyCode::Space);
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_EQ(LogOfFrame(), "") << "it may not fire";
}

TEST_F(FireInputTest, AStreamFillsAndEmptiesByItsOwnRates) {
  own.Weapon->AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = own.Vehicle->Share(); });
  own.Weapon->AddComponentOf<StreamChargeRates>([](auto& rates) {
    rates.FillRate = 0.5f;
    rates.DrainRate = 2;
  });
  AddValue<WeaponCharge>(0.5f);
  WeaponCharge& charge = own.Weapon->GetComponentOf<WeaponCharge>();
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeNotFullMarker>());
  world.Run(1.1f);
  EXPECT_EQ(charge.Value, 1);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeFullMarker>());
  Press(KeyCode::Space);
  world.Frame();
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeCycleMarker>());
  world.Run(0.25f);
  EXPECT_NEAR(charge.Value, 0.5f, 0.05f);
}

TEST_F(FireInputTest, TheStrengthOfAChargedWeaponFollowsItsCharge) {
  own.Weapon->AddComponentOf<ImpactStrength>([](auto& impact) { impact.Impulse = 4; });
  ShotPower& power = own.Weapon->AddComponentOf<ShotPower>();
  AddValue<WeaponCharge>(0.5f);
  own.Vehicle->RemoveComponentOf<ControlEnabledComponent>();  // it does not shoot by itself
  Press(KeyCode::Space);
  world.Frame();
  EXPECT_EQ(power.Value, 2);
  own.Weapon->ScheduleEvent(*std::make_unique<FireEvent>());
  EXPECT_EQ(power.Value, 0.5f);
  EXPECT_TRUE(own.Weapon->HasComponentOf<PowerTakenMarker>());
  Release(KeyCode::Space);
  world.Frame();
  EXPECT_EQ(power.Value, 0);
  EXPECT_FALSE(own.Weapon->HasComponentOf<PowerTakenMarker>());
}

TEST_F(FireInputTest, AWeaponForOneTargetRefusesOthers) {
  SingleTargetCheck check;
  EXPECT_NO_THROW(own.Weapon->ScheduleEvent(check));
  check.Targets = {own.Weapon->Share()};
  EXPECT_NO_THROW(own.Weapon->ScheduleEvent(check));
  check.Targets = {own.Vehicle->Share()};
  EXPECT_THROW(own.Weapon->ScheduleEvent(check), InvalidOperationError);
  check.Targets = {own.Weapon->Share(), own.Weapon->Share()};
  EXPECT_THROW(own.Weapon->ScheduleEvent(check), InvalidOperationError);
}

TEST_F(FireInputTest, ChargesStayWithinTheirBounds) {
  struct Case {
    float Value, Share, Expected;
  };
  for (const Case& now : {Case{0.9f, 0.3f, 0.7f}, Case{0.5f, 0.3f, 0.5f}}) {
    IEntity& weapon = world.Engine().CreateEntity("Reserve");
    weapon.AddComponentOf<WeaponCharge>([&](auto& charge) { charge.Value = now.Value; });
    weapon.AddComponentOf<ChargeReserve>([&](auto& settings) { settings.Share = now.Share; });
    EXPECT_FLOAT_EQ(weapon.GetComponentOf<WeaponCharge>().Value, now.Expected);
  }

  IEntity& ability = world.Engine().CreateEntity("Ability");
  ability.AddComponentOf<ChargeOwnerComponent>([&](auto& charge) { charge.Owner = own.Vehicle->Share(); });
  ability.AddComponentOf<WeaponCharge>([](auto& charge) { charge.Value = 1; });
  ability.AddComponentOf<AbilityChargeRate>([](auto& settings) { settings.Rate = 0.1f; });
  ability.AddComponentOf<AbilityChargeCost>([](auto& settings) { settings.Cost = 0.3f; });
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeFullMarker>());
  ability.ScheduleEvent(*std::make_unique<FireEvent>());
  EXPECT_FLOAT_EQ(ability.GetComponentOf<WeaponCharge>().Value, 0.7f);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<ChargeNotFullMarker>());

  IEntity& store = world.Engine().CreateEntity("Store");
  ChargePool& pool = store.AddComponentOf<ChargePool>([](auto& made) { made.Max = made.Current = 2; });
  PoolRegeneration& rate = store.AddComponentOf<PoolRegeneration>([](auto& settings) { settings.Rate = 100; });
  world.Frame();
  EXPECT_EQ(pool.Current, 2);
  rate.Rate = -1000;
  world.Frame();
  EXPECT_EQ(pool.Current, 0);
}

TEST_F(FireInputTest, AbilitiesActAtOnceAndOnceMoreAfterTheirDelay) {
  IEntity& ability = world.Engine().CreateEntity("Ability");
  ability.JoinGroup<VehicleGroupComponent>(*own.Vehicle);
  ability.AddComponentOf<ActivationDelay>([](auto& settings) { settings.Delay = 0.5f; });
  Press(KeyCode::F);
  EXPECT_EQ(LogOfFrame(), "AP");
  Release(KeyCode::F);
  world.Run(0.4f);
  EXPECT_EQ(TriggerLogSystem::Take(), "");
  world.Run(0.2f);
  EXPECT_EQ(TriggerLogSystem::Take(), "D");
}

TEST_F(FireInputTest, AShotPushesTheVehicleBack) {
  own.Weapon->AddComponentOf<RecoilComponent>([](auto& recoil) { recoil.Impulse = 2; });
  own.Turret()->GetTransform()->SetLocalEulerAngles({0, 90, 0});
  BarrelDirectionEvent shot;
  own.Weapon->ScheduleEvent(shot);
  EXPECT_LT(Vector3::Distance(own.Body().AccumulatedForce(), {-100000, 0, 0}), 1000);
  EXPECT_GT(std::fabs(own.Body().AccumulatedTorque().Z), 50000) << "it acts at the muzzle, above the middle";
}
