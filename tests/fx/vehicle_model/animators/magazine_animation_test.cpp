/*
 * Checks that a shot clip and a loading clip together fill the time between two shots, and that
 * the loaded event depends on the driver being enabled.
 */
#include "fx/vehicle_model/animators/magazine_animation.h"

#include "battle/weapons/firing/fire_events.h"
#include "fx/vehicle_model/animators/weapon_animation.h"

using namespace test;
using MagazineAnimationTest = WeaponAnimationTest;

TEST_F(MagazineAnimationTest, MagazineAnimationFitsTheTimeBetweenShots) {
  watched = {"PhaseLoadedEvent"};
  Ref<TwoPhaseClipDriver> driver = AddDriver<TwoPhaseClipDriver>([&](auto& made) {
    made.FirstClip = Clip(1);
    made.SecondClip = Clip(3);
  });
  Add<CycleTimeComponent>(4.0f);
  Add<SplitTimeComponent>(2.0f);
  Add<RunCountComponent>(1);
  AddAnimator();
  // The phases last 2.5 s and 1.5 s, together the cycle of 4 s, so the clips play at 0.4 and 2.
  EXPECT_FLOAT_EQ(animator->GetFloat("ShotSpeed"), 1 / 2.5f);
  EXPECT_FLOAT_EQ(animator->GetFloat("LoadingSpeed"), 3 / 1.5f);
  Send<BarrelDirectionEvent>();
  EXPECT_TRUE(animator->GetBool("LastShot"));
  driver->TellLoaded();
  driver->SetEnabled(false);
  driver->TellLoaded();
  EXPECT_EQ(events.size(), 1u) << "a disabled one tells nothing";
}
