/*
 * Fires the weapon of a complete tank and follows its animator from recoil back to ready.
 */
#include "battle/weapons/firing/fire_events.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "fx/vehicle_model/vehicle_looks_world.h"
#include "model/vehicle/animator_param_names.h"

using namespace test;
using ShotAnimationTest = VehicleLooksTest;

TEST_F(ShotAnimationTest, EveryShotPlaysTheWeaponsAnimation) {
  BattleVehicle tank = world.Add({});
  Animator& animator = *tank.Weapon->GetComponentOf<AnimatorComponent>().Animator;
  EXPECT_EQ(animator.GetFloat(AnimatorParamNames[4]), 1) << "the clip is shorter than the time between two shots";
  BarrelDirectionEvent shot;
  tank.Weapon->ScheduleEvent(shot);
  world.Run(0.1f);
  EXPECT_TRUE(animator.GetCurrentAnimatorStateInfo(0).IsName("Recoil"));
  // By now 0.7 s have passed since the shot, enough for the recoil to end by itself without
  // another event.
  world.Run(0.6f);
  EXPECT_TRUE(animator.GetCurrentAnimatorStateInfo(0).IsName("Ready"));
}
