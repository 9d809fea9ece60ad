// Animations of weapons, fitted to the time between their shots.

#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/barrels/muzzle_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "battle/weapons/firing/fire_states.h"
#include "battle/weapons/targeting/current_target.h"
#include "battle/weapons/weapon_state.h"
#include "fx/vehicle_model/animators/animator_flags.h"
#include "fx/vehicle_model/animators/charge_animation.h"
#include "fx/vehicle_model/animators/cooling_animation.h"
#include "fx/vehicle_model/animators/fitted_animation.h"
#include "fx/vehicle_model/animators/magazine_animation.h"
#include "fx/vehicle_model/animators/model_animator.h"
#include "fx/vehicle_model/animators/spin_animation.h"
#include "fx/vehicle_model/animators/trigger_effects.h"
#include "fx/vehicle_model/model_world.h"
#include "fx/vehicle_model/part_sounds.h"
#include "fx/vehicle_model/shared_shot_sound.h"
#include "model/vehicle/model_objects.h"
#include "services/loop/game_time.h"

using namespace test;

namespace {

// Holds one weapon and one animator that are not joined at first, so a test can put its settings
// on the weapon, call AddAnimator last and read the resulting speeds without running a frame. The
// base class has to be built first, because the weapon is created in its world.
class WeaponAnimationTest : public ModelTest {
 protected:
  WeaponAnimationTest()
      : ModelTest({"TwoClipFitSystem", "FitSoundSlotSystem", "ClipFitSystem", "MultiClipFitSystem", "BoolDriverSystem",
                   "TwoPhaseClipSystem", "RampStateSystem", "TimedFloatSystem", "TimedTriggerSystem",
                   "ScaledClipSystem", "ReversibleStateSystem", "SecondBoolDriverSystem", "PartSoundSystem",
                   "SoundRestartSystem", "OneShotSystem"}) {
    animator = GameObject::Create("Model")->AddComponent<Animator>();
    // The weapon starts a vehicle group of its own, which other entities can join later, as the
    // vehicle and the second gun do in one of the tests.
    weapon.AddOwnGroup<VehicleGroupComponent>();
  }
  // The component type chooses the Fill overload, and the values must fit the parameters of that
  // overload or the call does not compile.
  template <class T, class... Values>
  void Add(Values... values) {
    weapon.AddComponentOf<T>([&](T& component) { Fill(component, values...); });
  }
  // The setter runs before the driver joins the weapon, so whatever reacts to the new component
  // finds its clips and slots already filled in.
  template <class T>
  Ref<T> AddDriver(const std::function<void(T&)>& set = {}) {
    Ref<T> driver = GameObject::Create("Driver")->AddComponent<T>();
    if (set) set(*driver);
    weapon.AddComponent(driver);
    return driver;
  }
  void AddAnimator() {
    weapon.AddComponentOf<AnimatorComponent>([&](auto& model) { model.Animator = animator; });
  }
  template <class E>
  void Send() {
    E event;
    weapon.ScheduleEvent(event);
  }
  // Searches the recorded writes instead of asking for the current value, and passes over writes
  // of false or zero. One matching write is enough, so a check that a trigger is still unset has
  // to come before the event that sets it.
  bool WasSet(std::string_view trigger) const {
    auto writes = animator->Writes();
    return std::any_of(writes.begin(), writes.end(), [&](auto& write) { return write.Name == trigger && write.Value; });
  }
  static Ref<AnimationClip> Clip(float seconds) { return New<AnimationClip>("Clip", seconds); }

  IEntity& weapon = world.Engine().CreateEntity("Weapon");
  Ref<Animator> animator;

 private:
  // There is one overload for each component type given to Add, with the values in the order in
  // which the tests write them; for the window that is end, lead and rate.
  static void Fill(FitStartComponent& c, float start) { c.Start = start; }
  static void Fill(FitRangeComponent& c, float end, float rate) { c.End = end, c.Rate = rate; }
  static void Fill(FitWindowComponent& c, float end, float lead, float rate) {
    c.End = end, c.Lead = lead, c.Rate = rate;
  }
  static void Fill(CycleTimeComponent& c, float value) { c.Value = value; }
  static void Fill(SplitTimeComponent& c, float value) { c.Value = value; }
  static void Fill(RunCountComponent& c, int value) { c.Count = value; }
  static void Fill(RampTimesComponent& c, float up, float down) { c.UpTime = up, c.DownTime = down; }
  static void Fill(GainComponent& c, float value) { c.Gain = value; }
  static void Fill(ScaleRateComponent& c, float value) { c.Rate = value; }
  static void Fill(SecondTimeComponent& c, float value) { c.Value = value; }
};

}  // namespace

TEST_F(WeaponAnimationTest, TheNextShotComesWhenEnoughIsRegained) {
  // Rate is what is regained per second, Start the earliest time of the result and End the amount
  // needed. In the third row 0.1 per second gives exactly 0.2 after 2 s, and reaching the amount
  // exactly counts as enough, so the start itself is returned.
  struct Case {
    float Rate, Start, End, Expected;
  };
  for (auto [rate, start, end, expected] : {Case{0.5f, 1, 0.5f, 1},  // regained in time
                                            Case{0.25f, 1, 1, 4},    // 0.25 after 1 s, the rest in 3 s
                                            Case{0.1f, 2, 0.2f, 2},  // exactly
                                            Case{0.5f, 0.5f, 0.75f, 1}}) {
    EXPECT_FLOAT_EQ(AnimationTiming::PhaseEnd(rate, start, end), expected) << rate << " " << start << " " << end;
  }
  // A 2 s clip must run at double speed to fit into 1 s. A 1 s clip with 2 s to fill is slowed to
  // a half if the last argument is true; otherwise it keeps its normal speed and ends early.
  EXPECT_EQ(AnimationTiming::SpeedToFit(Clip(2), 1, false), 2);
  EXPECT_EQ(AnimationTiming::SpeedToFit(Clip(1), 2, true), 0.5f);
  EXPECT_EQ(AnimationTiming::SpeedToFit(Clip(1), 2, false), 1);
}

// The speed changes while the clip runs, so the test adds up how much of the clip has been played
// and compares that with its length of 3 s. The states go from resting to running on the fire
// event, to ending on the shot, and back to resting when the relay reports the end.
TEST_F(WeaponAnimationTest, ASpinningClipPlaysExactlyOnceBeforeTheShot) {
  Ref<TwoClipFitDriver> driver = AddDriver<TwoClipFitDriver>([&](auto& made) {
    made.FirstClip = Clip(3);
    made.SecondClip = Clip(1);
  });
  Ref<FitEventRelay> relay = AddDriver<FitEventRelay>();
  // A rate of 0.25 with a start and an end of 1 is the second row of the timing test above, which
  // ends after 4 s. The duration expected below is 1 s shorter than that.
  Add<FitWindowComponent>(1.0f, 1.0f, 0.25f);
  Add<FitStartComponent>(1.0f);
  AddAnimator();
  EXPECT_TRUE(weapon.HasComponentOf<FitRestingState>());
  EXPECT_FLOAT_EQ(driver->Duration, 3);
  Send<DelayedFireEvent>();
  EXPECT_TRUE(weapon.HasComponentOf<FitRunningState>());
  EXPECT_TRUE(WasSet("Fire"));
  float played = 0;
  // These 192 frames of 1/64 s last exactly the 3 s of the duration, and 1/64 has no rounding
  // error as a float.
  for (int frame = 0; frame < 3 * 64; ++frame) {
    float before = driver->Speed();
    world.Frame(1 / 64.0f);
    // The mean of the speeds before and after the frame, times the frame's length, is the part of
    // the clip played in it. This is exact as long as the speed changes linearly within a frame.
    played += (before + driver->Speed()) / 2 / 64;
  }
  EXPECT_NEAR(played, 3, 1e-3f);
  EXPECT_NEAR(driver->Speed(), driver->EndSpeed, 1e-3f);
  Send<DelayedShotEvent>();
  EXPECT_TRUE(weapon.HasComponentOf<FitEndingState>());
  relay->Ended();
  EXPECT_TRUE(weapon.HasComponentOf<FitRestingState>());
}

TEST_F(WeaponAnimationTest, ItsSoundsFollowTheShot) {
  Ref<GameObject> model = GameObject::Create("Gun");
  // Builds a slot on a child of the gun, with a prefab whose clip lasts 100 s. No sound can run
  // out during the test, so one that falls silent has been stopped.
  auto slot = [&](const char* name) {
    Ref<PlayerSlot> made = model->Child(name)->AddComponent<PlayerSlot>();
    made->Prefab = GameObject::Prefab(name, [&](GameObject& sound) {
      Ref<SoundPlayer> player = sound.AddComponent<SoundPlayer>();
      player->Source = sound.AddComponent<AudioSource>();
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
  // Joins the names of the playing slots in the fixed order A to E, so the text tells which of
  // them sound but not which began first. The last slot is converted by hand because the list in
  // braces needs one common type.
  auto sounding = [&] {
    std::string names;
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
  // The turn replaces C with D, while B and E can still be heard a second later.
  Send<FitTurnedEvent>();
  Run(1);
  EXPECT_EQ(sounding(), "BDE");
}

// The clips are fitted to the time until the same barrel fires again, not to the time between two
// shots of the weapon. With 1 s between shots and two barrels that makes 2 s: the 3 s clip runs at
// 1.5, while the 1 s clip is short enough and is not slowed down.
TEST_F(WeaponAnimationTest, EachBarrelHasAClipOfItsOwn) {
  weapon.AddComponent(GameObject::Create("Muzzles")->AddComponent<MuzzlePoints>());
  AddDriver<MultiClipFitDriver>([&](auto& made) { made.Clips = {Clip(3), Clip(1)}; });
  Add<FitStartComponent>(1.0f);
  Add<FitRangeComponent>(0.0f, 1.0f);
  AddAnimator();
  EXPECT_EQ(animator->GetFloat("FireLeftSpeed"), 1.5f) << "there are 2 s for each of two barrels";
  EXPECT_EQ(animator->GetFloat("FireRightSpeed"), 1);
  // The index of the current muzzle decides which trigger the shot sets; index 1 belongs to the
  // right barrel.
  weapon.GetComponentOf<MuzzlePoints>().CurrentIndex = 1;
  Send<BarrelDirectionEvent>();
  EXPECT_TRUE(WasSet("FireRight"));
  EXPECT_FALSE(WasSet("FireLeft"));
}

// The cycle of 4 s is divided into 2.5 s for the shot and 1.5 s for loading. The 1 s clip is
// therefore slowed to 0.4 and the 3 s clip sped up to 2, so that both together fill the cycle.
TEST_F(WeaponAnimationTest, AMagazineIsLoadedInTheTimeBetweenShots) {
  watched = {"PhaseLoadedEvent"};
  Ref<TwoPhaseClipDriver> driver = AddDriver<TwoPhaseClipDriver>([&](auto& made) {
    made.FirstClip = Clip(1);
    made.SecondClip = Clip(3);
  });
  Add<CycleTimeComponent>(4.0f);
  Add<SplitTimeComponent>(2.0f);
  // With a count of 1 the next shot is also the last one, which the animator is told through a
  // flag when the shot comes.
  Add<RunCountComponent>(1);
  AddAnimator();
  EXPECT_FLOAT_EQ(animator->GetFloat("ShotSpeed"), 1 / 2.5f);
  EXPECT_FLOAT_EQ(animator->GetFloat("LoadingSpeed"), 3 / 1.5f);
  Send<BarrelDirectionEvent>();
  EXPECT_TRUE(animator->GetBool("LastShot"));
  driver->TellLoaded();
  driver->SetEnabled(false);
  driver->TellLoaded();
  EXPECT_EQ(events.size(), 1u) << "a disabled one tells nothing";
}

// Going up takes 1 s and coming down 0.5 s. Half a second of firing gives 0.5, and a further
// second would lead to 1.5 if the value were not held at 1.
TEST_F(WeaponAnimationTest, ARampStopsWhereItIsAndGoesOnFromThere) {
  Ref<RampStateDriver> driver = AddDriver<RampStateDriver>();
  Add<RampTimesComponent>(1.0f, 0.5f);
  AddAnimator();
  weapon.AddComponentOf<FiringState>();
  Run(0.5f);
  EXPECT_FLOAT_EQ(animator->GetFloat("SpinLevel"), 0.5f);
  Run(1);
  EXPECT_EQ(driver->Value, 1);
  weapon.RemoveComponentOf<FiringState>();
  // The state has run through its loop three times and a quarter. With the animator's speed at 0
  // it stays there, so the driver must end up with the fraction 0.25 and not with 3.25.
  animator->SetState("Spin", 1, 3.25f);
  animator->Speed = 0;
  // This is a little longer than the 0.5 s of the way down, so the driver reaches 0, sets its stop
  // trigger and switches itself off.
  Run(0.6f);
  EXPECT_EQ(driver->Value, 0);
  EXPECT_TRUE(WasSet("StopSpin"));
  EXPECT_NEAR(driver->NormalizedTime, 0.25f, 0.01f);
  EXPECT_FALSE(driver->Enabled());
}

// The rate of the fall is chosen so that the value arrives when the progress does. From 1 down to
// 0.125 in the one second left makes -0.875 per second, and after half of it the value is 1 -
// 0.4375 = 0.5625.
TEST_F(WeaponAnimationTest, ATimedValueFallsTogetherWithAProgress) {
  Ref<TimedFloatDriver> driver = AddDriver<TimedFloatDriver>();
  Add<GainComponent>(0.5f);
  AddAnimator();
  driver->Rise();
  Run(2);
  EXPECT_EQ(driver->Value, 1);
  EXPECT_FALSE(driver->Enabled());
  driver->Fall(0.5f);  // at 0.5 per second a second is left
  EXPECT_FLOAT_EQ(driver->Rate, -0.875f);
  Run(0.5f);
  EXPECT_NEAR(driver->Value, 0.5625f, 1e-4f);
  // After 1.1 s in total the same rate would give 0.0375, but the value stops at its lower bound
  // of 0.125.
  Run(0.6f);
  EXPECT_EQ(driver->Value, 0.125f);
  // A progress of 1 leaves no time from which a rate could be worked out, and the driver takes
  // -0.6 instead.
  driver->Fall(1);
  EXPECT_EQ(driver->Rate, -0.6f);
}

TEST_F(WeaponAnimationTest, AFlagWithSeveralUsersGoesOffWithTheLast) {
  Ref<AnimatorBoolCounter> counter = GameObject::Create("Counter", [&](GameObject& object) {
                                       Ref<AnimatorBoolCounter> made = object.AddComponent<AnimatorBoolCounter>();
                                       made->AnimatorSource = animator;
                                       made->ParameterName = "Lit";
                                     })->GetComponent<AnimatorBoolCounter>();
  counter->Acquire();
  counter->Acquire();
  counter->Release();
  EXPECT_TRUE(animator->GetBool("Lit"));
  counter->Release();
  EXPECT_FALSE(animator->GetBool("Lit"));
  // The count is not held at zero, so each Release needs an Acquire of its own.
  counter->Release();
  EXPECT_EQ(counter->Holders, -1);

  AddDriver<AnimatorBoolDriver>();
  AddAnimator();
  weapon.AddComponentOf<FiringState>();
  EXPECT_TRUE(animator->GetBool("Charging"));
  weapon.RemoveComponentOf<FiringState>();
  EXPECT_FALSE(animator->GetBool("Charging"));
}

TEST_F(WeaponAnimationTest, TriggersWaitForTheirMoment) {
  // Sits on the parent of the effect and shows that the end is reported upwards, from the child to
  // the object above it.
  struct Listener : Behaviour, Receives<AnimatedEffectEnded> {
    FIELDS(Behaviour)
    int Heard = 0;
    void On(const AnimatedEffectEnded&) override { ++Heard; }
  };
  Ref<Listener> above = GameObject::Create("Above")->AddComponent<Listener>();
  Ref<GameObject> effect = above->GetGameObject()->Child("Effect", [&](GameObject& object) {
    object.AddComponent<DelayedAnimatorTrigger>()->Animator = animator;
    object.GetComponent<DelayedAnimatorTrigger>()->Delay = 0.5f;
  });
  Ref<DelayedAnimatorTrigger> delayed = effect->GetComponent<DelayedAnimatorTrigger>();
  // This second is longer than the delay but sets nothing off, because the delay is counted from
  // Arm and not from the creation of the object.
  Run(1);
  delayed->Arm();
  Run(0.5f);
  EXPECT_FALSE(WasSet("Start"));
  Run(0.1f);
  EXPECT_TRUE(WasSet("Start"));
  delayed->Finish();
  // The end is heard and the effect is gone once a frame has passed; the reference then tests as
  // false.
  world.Frame();
  EXPECT_EQ(above->Heard, 1);
  EXPECT_FALSE(effect);

  AddDriver<TimedTriggerSettings>([&](auto& settings) { settings.Animator = animator; });
  // The shot is stamped 2 s ahead, which is too early for the flash. After the 1.2 s below it is
  // 0.8 s ahead, and the same event sets the trigger.
  weapon.AddComponentOf<TimestampedValueComponent>([](auto& shot) { shot.Time = GameTime::Now() + 2; });
  Send<FireEvent>();
  EXPECT_FALSE(WasSet("Flash")) << "still too far ahead";
  Run(1.2f);
  Send<FireEvent>();
  EXPECT_TRUE(WasSet("Flash"));
}

// Three events lead through the charge: the delayed fire event starts it, the shot releases it and
// the end of firing discharges it. The release clip of 3 s has to fit into 2 s, hence its speed of
// 1.5.
TEST_F(WeaponAnimationTest, AChargeIsHeldAndReleased) {
  AddDriver<ScaledClipDriver>([&](auto& made) {
    made.FirstClip = Clip(1);
    made.SecondClip = Clip(3);
  });
  Add<ScaleRateComponent>(0.5f);
  Add<SecondTimeComponent>(2.0f);
  AddAnimator();
  EXPECT_EQ(animator->GetFloat("ChargeSpeed"), 1) << "twice the rate";
  EXPECT_EQ(animator->GetFloat("ReleaseSpeed"), 1.5f);
  Send<DelayedFireEvent>();
  EXPECT_TRUE(WasSet("Charge"));
  EXPECT_FALSE(WasSet("Release"));
  Send<DelayedShotEvent>();
  EXPECT_TRUE(WasSet("Release"));
  EXPECT_FALSE(WasSet("Discharge"));
  Send<FireStoppedEvent>();
  EXPECT_TRUE(WasSet("Discharge"));
}

TEST_F(WeaponAnimationTest, PartsTurnBackAfterTheShotAndRestWithTheVehicle) {
  IEntity& vehicle = world.Engine().CreateEntity("Vehicle");
  IEntity& second = world.Engine().CreateEntity("Second gun");
  vehicle.JoinGroup<VehicleGroupComponent>(weapon);
  second.JoinGroup<VehicleGroupComponent>(weapon);
  std::vector<Ref<ReversibleStateDriver>> drivers;
  // Both drivers write to the same animator, so an unwanted write for the second gun, which never
  // fires, would spoil the speed read below.
  for (IEntity* gun : {&weapon, &second}) {
    drivers.push_back(GameObject::Create("Driver")->AddComponent<ReversibleStateDriver>());
    gun->AddComponent(drivers.back());
    gun->AddComponentOf<AnimatorComponent>([&](auto& model) { model.Animator = animator; });
  }
  vehicle.AddComponentOf<ControlEnabledComponent>();
  weapon.AddComponentOf<FiringState>();
  EXPECT_EQ(animator->GetFloat("SpinSpeed"), 1);
  weapon.RemoveComponentOf<FiringState>();
  // A negative speed turns the part back, at a quarter of the speed it had while firing.
  EXPECT_EQ(animator->GetFloat("SpinSpeed"), -0.25f);
  EXPECT_TRUE(drivers[0]->Enabled());
  // The component is taken from the vehicle and not from the weapon; the driver learns of it
  // through the group they share.
  vehicle.RemoveComponentOf<ControlEnabledComponent>();
  EXPECT_FALSE(drivers[0]->Enabled());
}

TEST_F(WeaponAnimationTest, AWeaponShowsThatItAimsAndSoundsWithItsShots) {
  AddDriver<SecondAnimatorBoolDriver>();
  AddAnimator();
  Ref<SoundPlayer> player = NewSound("Servo");
  AddDriver<SoundPlayerComponent>([&](auto& sound) { sound.Player = player; });
  Ref<GameObject> shot = NewSound("Shot")->GetGameObject();
  shot->AddComponent<ThrottledOneShot>()->Source = shot->GetComponent<AudioSource>();
  AddDriver<OneShotPrefabComponent>([&](auto& sound) { sound.Prefab = shot; });
  // Each shot heard is a copy of the prefab, so counting the copies by name counts the shots. The
  // original is called just "Shot" and is left out.
  auto shots = [] {
    auto players = Object::FindObjectsOfType<AudioSource>();
    return std::count_if(players.begin(), players.end(),
                         [](auto& source) { return source->GetGameObject()->Name() == "Shot (copy)"; });
  };
  Send<BarrelDirectionEvent>();
  EXPECT_TRUE(player->Source->IsPlaying());
  EXPECT_EQ(shots(), 0) << "it aims at nothing";
  weapon.AddComponentOf<CurrentTarget>();
  EXPECT_TRUE(animator->GetBool("Aiming"));
  Send<BarrelDirectionEvent>();
  Send<BarrelDirectionEvent>();
  EXPECT_EQ(shots(), 1) << "one in half a second";
  weapon.RemoveComponentOf<CurrentTarget>();
  EXPECT_FALSE(animator->GetBool("Aiming"));

  // Silences the sound started by the shots, so that the next check proves that gaining control
  // starts it again.
  player->StopNow();
  weapon.AddComponentOf<ControlEnabledComponent>();
  EXPECT_TRUE(weapon.HasComponentOf<PartSoundPlaying>());
  EXPECT_TRUE(player->Source->IsPlaying());
  weapon.RemoveComponentOf<ControlEnabledComponent>();
  Run(0.6f);
  EXPECT_FALSE(player->Source->IsPlaying());
}
