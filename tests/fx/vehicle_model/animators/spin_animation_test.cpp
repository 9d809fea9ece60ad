/*
 * Checks two ways of spinning a weapon part while its trigger is held. The first ramps a level up
 * and down and remembers the angle at which the barrel stopped; the second plays the spin
 * backwards after release. Adding and removing the trigger state drives both.
 */
#include "fx/vehicle_model/animators/spin_animation.h"

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/firing/trigger_state.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "fx/vehicle_model/animators/weapon_animation.h"

using namespace test;
using SpinAnimationTest = WeaponAnimationTest;

TEST_F(SpinAnimationTest, SpinningBarrelStopsAndContinuesAtTheSameAngle) {
  Ref<RampStateDriver> driver = AddDriver<RampStateDriver>();
  Add<RampTimesComponent>(1.0f, 0.5f);
  AddAnimator();
  weapon.AddComponentOf<TriggerFiringState>();
  Run(0.5f);
  // Half of the rise time of 1 s has passed. The further second would lead to 1.5, but the value
  // ends at 1.
  EXPECT_FLOAT_EQ(animator->GetFloat("SpinLevel"), 0.5f);
  Run(1);
  EXPECT_EQ(driver->Value, 1);
  weapon.RemoveComponentOf<TriggerFiringState>();
  // The time 3.25 means three full turns and a quarter, of which the fraction 0.25 has to be
  // remembered. Speed 0 keeps the animator at this angle while the level falls for 0.5 s.
  animator->SetState("Spin", 1, 3.25f);
  animator->Speed = 0;
  Run(0.6f);
  EXPECT_EQ(driver->Value, 0);
  EXPECT_TRUE(WasSet("StopSpin"));
  EXPECT_NEAR(driver->NormalizedTime, 0.25f, 0.01f);
  EXPECT_FALSE(driver->Enabled());
}

TEST_F(SpinAnimationTest, PartsTurnBackAfterTheShotAndStopWithTheVehicle) {
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  IEntity& second = world.Engine().CreateEntity("Second gun");
  vehicle.JoinGroup<VehicleGroupComponent>(weapon);
  second.JoinGroup<VehicleGroupComponent>(weapon);
  std::vector<Ref<ReversibleStateDriver>> drivers;
  for (IEntity* gun : {&weapon, &second}) {
    drivers.push_back(GameObject::Create("Driver")->AddComponent<ReversibleStateDriver>());
    gun->AddComponent(drivers.back());
    gun->AddComponentOf<AnimatorComponent>([&](auto& model) { model.Animator = animator; });
  }
  vehicle.AddComponentOf<ControlEnabledComponent>();
  weapon.AddComponentOf<TriggerFiringState>();
  EXPECT_EQ(animator->GetFloat("SpinSpeed"), 1);
  weapon.RemoveComponentOf<TriggerFiringState>();
  EXPECT_EQ(animator->GetFloat("SpinSpeed"), -0.25f);
  // The part is still turning back after 1 s and must have stopped by 2.1 s.
  Run(1);
  EXPECT_TRUE(drivers[0]->Enabled());
  Run(1.1f);
  EXPECT_FALSE(drivers[0]->Enabled()) << "nothing else stops some guns";
  weapon.AddComponentOf<TriggerFiringState>();
  EXPECT_TRUE(drivers[0]->Enabled());
  vehicle.RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_FALSE(drivers[0]->Enabled());
}
