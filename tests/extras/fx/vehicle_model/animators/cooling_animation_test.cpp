/*
 * Lets a driver raise its value to 1 and then lower it over a time that comes from progress and
 * gain.
 */
#include "extras/fx/vehicle_model/animators/cooling_animation.h"

#include "fx/vehicle_model/animators/weapon_animation.h"

using namespace test;
using CoolingAnimationTest = WeaponAnimationTest;

TEST_F(CoolingAnimationTest, TimedValueFallsWithTheProgress) {
  Ref<TimedFloatDriver> driver = AddDriver<TimedFloatDriver>();
  weapon.AddComponentOf<GainComponent>([](auto& cooling) { cooling.Gain = 0.5f; });
  AddAnimator();
  driver->Rise();
  Run(2);
  EXPECT_EQ(driver->Value, 1);
  // The driver switches itself off once the value has arrived.
  EXPECT_FALSE(driver->Enabled());
  driver->Fall(0.5f);  // at 0.5 per second, this takes one second
  // From 1 down to 0.125 within one second.
  EXPECT_FLOAT_EQ(driver->Rate, -0.875f);
  Run(0.5f);
  // Half way: 1 - 0.875 * 0.5.
  EXPECT_NEAR(driver->Value, 0.5625f, 1e-4f);
  Run(0.6f);
  // 1.1 s have passed, but the value stops at its end.
  EXPECT_EQ(driver->Value, 0.125f);
  driver->Fall(1);
  EXPECT_EQ(driver->Rate, -0.6f);
}
