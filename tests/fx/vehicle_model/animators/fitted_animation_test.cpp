/*
 * Checks that weapon animations are fitted into the time between two shots. Tests that use the
 * weapon give it drivers and timing components first and the animator last, then send firing
 * events by hand. The events take it from resting through running to ending, and the relay's Ended
 * call brings it back to rest; triggers, speeds and sounds are read along the way.
 */
#include "fx/vehicle_model/animators/fitted_animation.h"

#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "fx/vehicle_model/animators/weapon_animation.h"
#include "model/vehicle/model_objects.h"

using namespace test;
using FittedAnimationTest = WeaponAnimationTest;

TEST_F(FittedAnimationTest, NextShotIsPossibleAfterEnoughRecharging) {
  struct Case {
    float Rate, Start, End, Expected;
  };
  for (auto [rate, start, end, expected] :
       {Case{0.5f, 1, 0.5f, 1},  // recharged in time
        Case{0.25f, 1, 1, 4},    // recharges 0.25 in the first second, the rest in 3 seconds
        Case{0.1f, 2, 0.2f, 2},  // recharged exactly in time
        Case{0.5f, 0.5f, 0.75f, 1}}) {
    EXPECT_FLOAT_EQ(AnimationTiming::PhaseEnd(rate, start, end), expected) << rate << " " << start << " " << end;
  }
  // A clip of 2 s needs double speed to fit into 1 s. A clip that is too short is slowed down only
  // if the flag allows it: 1 s in 2 s gives 0.5 with it and stays at 1 without.
  EXPECT_EQ(AnimationTiming::SpeedToFit(Clip(2), 1, false), 2);
  EXPECT_EQ(AnimationTiming::SpeedToFit(Clip(1), 2, true), 0.5f);
  EXPECT_EQ(AnimationTiming::SpeedToFit(Clip(1), 2, false), 1);
}

TEST_F(FittedAnimationTest, SpinningAnimationPlaysExactlyOnceBeforeTheShot) {
  Ref<TwoClipFitDriver> driver = AddDriver<TwoClipFitDriver>([&](auto& made) {
    made.FirstClip = Clip(3);
    made.SecondClip = Clip(1);
  });
  Ref<FitEventRelay> relay = AddDriver<FitEventRelay>();
  Add<FitWindowComponent>(1.0f, 1.0f, 0.25f);
  Add<FitStartComponent>(1.0f);
  AddAnimator();
  EXPECT_TRUE(weapon.HasComponentOf<FitRestingState>());
  EXPECT_FLOAT_EQ(driver->Duration, 3);
  Send<DelayedFireEvent>();
  EXPECT_TRUE(weapon.HasComponentOf<FitRunningState>());
  EXPECT_TRUE(WasSet("Fire"));
  float played = 0;
  // The speed changes while the barrel spins, so the played time is summed from the mean of the
  // speeds before and after each frame. 192 frames of 1/64 s, which a float holds exactly, cover
  // the duration of 3 s; the sum must equal the 3 s of the first clip.
  for (int frame = 0; frame < 3 * 64; ++frame) {
    float before = driver->Speed();
    world.Frame(1 / 64.0f);
    played += (before + driver->Speed()) / 2 / 64;
  }
  EXPECT_NEAR(played, 3, 1e-3f);
  EXPECT_NEAR(driver->Speed(), driver->EndSpeed, 1e-3f);
  Send<DelayedShotEvent>();
  EXPECT_TRUE(weapon.HasComponentOf<FitEndingState>());
  relay->Ended();
  EXPECT_TRUE(weapon.HasComponentOf<FitRestingState>());
}

TEST_F(FittedAnimationTest, SoundsFollowTheAnimationOfTheShot) {
  Ref<GameObject> model = GameObject::Create("Gun");
  auto slot = [&](const char* name) {
    Ref<PlayerSlot> made = model->Child(name)->AddComponent<PlayerSlot>();
    made->Prefab = GameObject::Prefab(name, [&](GameObject& sound) {
      Ref<SoundPlayer> player = sound.AddComponent<SoundPlayer>();
      player->Source = sound.AddComponent<AudioSource>();
      // At 100 s the clip outlasts the test, so a sound that falls silent was stopped and did not
      // run out.
      player->Source->Clip = New<AudioClip>(name, 100.0f);
    });
    return made;
  };
  Ref<FitSoundSlots> slots = AddDriver<FitSoundSlots>([&](auto& made) {
    made.SlotA = slot("A");
    made.SlotB = slot("B");
    made.SlotC = slot("C");
    made.SlotD = slot("D");
    made.SlotE = slot("E");
  });
  weapon.AddComponentOf<SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
  AddDriver<FitEventRelay>();
  AddDriver<TwoClipFitDriver>([&](auto& made) {
    made.FirstClip = Clip(3);
    made.SecondClip = Clip(1);
  });
  Add<FitWindowComponent>(1.0f, 1.0f, 0.25f);
  Add<FitStartComponent>(1.0f);
  AddAnimator();
  ASSERT_TRUE(weapon.HasComponentOf<FitSoundsReady>());
  EXPECT_FLOAT_EQ(slots->SlotE->Player()->FadeOutTime, 3) << "as long as the first clip runs";
  auto sounding = [&] {
    std::string names;
    // Names come out in slot order, not in the order in which the sounds began. SlotE has a type
    // of its own and is converted, as the list needs one common type.
    for (auto& each : {slots->SlotA, slots->SlotB, slots->SlotC, slots->SlotD, Ref<SoundSlot>(slots->SlotE)}) {
      if (each->Source->IsPlaying()) names += each->GetGameObject()->Name();
    }
    return names;
  };
  Send<DelayedFireEvent>();
  Run(0.1f);
  EXPECT_EQ(sounding(), "B");
  Send<DelayedShotEvent>();
  Run(0.1f);
  EXPECT_EQ(sounding(), "BCE");
  Send<FitTurnedEvent>();
  // One second is enough for C to fall silent after D has taken over.
  Run(1);
  EXPECT_EQ(sounding(), "BDE");
}

TEST_F(FittedAnimationTest, EachBarrelHasItsOwnAnimation) {
  weapon.AddComponent(GameObject::Create("Muzzles")->AddComponent<MuzzlePoints>());
  AddDriver<MultiClipFitDriver>([&](auto& made) { made.Clips = {Clip(3), Clip(1)}; });
  Add<FitStartComponent>(1.0f);
  Add<FitRangeComponent>(0.0f, 1.0f);
  AddAnimator();
  // The left clip of 3 s must fit into 2 s and plays at 3 / 2. The right one of 1 s is shorter
  // than its share and keeps normal speed.
  EXPECT_EQ(animator->GetFloat("FireLeftSpeed"), 1.5f) << "there are 2 s for each of two barrels";
  EXPECT_EQ(animator->GetFloat("FireRightSpeed"), 1);
  weapon.GetComponentOf<MuzzlePoints>().CurrentIndex = 1;
  Send<BarrelDirectionEvent>();
  EXPECT_TRUE(WasSet("FireRight"));
  EXPECT_FALSE(WasSet("FireLeft"));
}
