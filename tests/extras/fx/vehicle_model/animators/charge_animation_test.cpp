/*
 * Gives the weapon two clips with their timing values, checks the speeds the animator receives,
 * and then sends the three firing events in turn. Each sets its own trigger.
 */
#include "extras/fx/vehicle_model/animators/charge_animation.h"

#include "battle/weapons/firing/fire_events.h"
#include "fx/vehicle_model/animators/weapon_animation.h"

using namespace test;
using ChargeAnimationTest = WeaponAnimationTest;

TEST_F(ChargeAnimationTest, AnimatorPlaysChargeReleaseAndDischarge) {
  AddDriver<ScaledClipDriver>([&](auto& made) {
    made.FirstClip = Clip(1);
    made.SecondClip = Clip(3);
  });
  weapon.AddComponentOf<ScaleRateComponent>([](auto& charging) { charging.Rate = 0.5f; });
  weapon.AddComponentOf<SecondTimeComponent>([](auto& shot) { shot.Value = 2; });
  AddAnimator();
  EXPECT_EQ(animator->GetFloat("ChargeSpeed"), 1) << "twice the rate";
  // The second clip of 3 s is fitted into 2 s, so it plays at 1.5 times its speed.
  EXPECT_EQ(animator->GetFloat("ReleaseSpeed"), 1.5f);
  Send<DelayedFireEvent>();
  EXPECT_TRUE(WasSet("Charge"));
  // Each negative check makes sure that the next trigger was not set too early.
  EXPECT_FALSE(WasSet("Release"));
  Send<DelayedShotEvent>();
  EXPECT_TRUE(WasSet("Release"));
  EXPECT_FALSE(WasSet("Discharge"));
  Send<FireStoppedEvent>();
  EXPECT_TRUE(WasSet("Discharge"));
}
