/*
 * Each test builds a small effect object with a hub on its root, hangs members on child objects
 * and moves a simulated clock forward. Control enters through Play, through the IsOn switch or
 * through activation of the root. The results are then read from plain scene state, such as active
 * flags, light intensity, material values, scales and angles. Switching the root off and on stands
 * for a return to a pool and the next use, so many tests run the same steps twice to show that
 * nothing is left over from the first use.
 */
#include "fx/vehicle_model/hub/effect_hub.h"

#include <gtest/gtest.h>

#include "extras/fx/vehicle_model/hub/hub_members.h"
#include "extras/fx/vehicle_model/hub/hub_triggers.h"
#include "fx/vehicle_model/hub/hub_fades.h"
#include "platform/graphics/shader.h"
#include "platform/runtime/runtime.h"

using namespace game;

namespace {

/// Uses steps of 1/64 s, which add up exactly.
class EffectHubTest : public testing::Test {
 protected:
  EffectHubTest() {
    root = GameObject::Create("Effect");
    hub = root->AddComponent<EffectFadeHub>();
  }
  void Run(float seconds) { runtime.Advance(seconds, 1 / 64.0f); }
  // Puts a new T on a child of the root, below the hub. The set callback runs inside the creation
  // callback, so the fields have their values before Child returns and before any frame runs.
  template <class T>
  Ref<T> AddMember(const std::function<void(T&)>& set = {}) {
    return root
        ->Child("Member",
                [&](GameObject& object) {
                  Ref<T> member = object.AddComponent<T>();
                  if (set) set(*member);
                })
        ->template GetComponent<T>();
  }

  // Declared first, so it is constructed before the references below and destroyed after them.
  Runtime runtime;
  Ref<GameObject> root;
  Ref<EffectFadeHub> hub;
};

}  // namespace

TEST_F(EffectHubTest, SwitchesItsObjectsAfterTheirDelaysInTheOrderOfTheLists) {
  Ref<GameObject> first = root->Child("First"), second = root->Child("Second"), late = root->Child("Late");
  hub->AddHideOnPlay(first, 0.5f);
  hub->AddHideOnPlay(second, 0.125f);
  hub->AddShowOnPlay(late, 0.25f);
  // The lists were filled while the root was active. The new activation hides the object that is
  // to be shown later, even before a play.
  root->SetActive(false);
  root->SetActive(true);
  EXPECT_FALSE(late->ActiveSelf());
  hub->Play({});
  // Only the delay of 0.125 s has run out by now. It was added with the second object, yet the
  // first object disappears: delays count by time, while objects are taken in the order of their
  // list.
  Run(0.25f);
  EXPECT_FALSE(first->ActiveSelf()) << "the first delay that runs out hides the first object";
  EXPECT_TRUE(second->ActiveSelf());
  Run(0.125f);
  EXPECT_TRUE(late->ActiveSelf());
  // At 0.375 s the delay of 0.5 s is still pending. Reactivation brings the first object back and
  // drops that delay, so the second one is still there a second later.
  root->SetActive(false);
  root->SetActive(true);
  EXPECT_TRUE(first->ActiveSelf());
  Run(1);
  EXPECT_TRUE(second->ActiveSelf()) << "what was still to come has been cancelled";

  // Two entries exist already, so the loop starts at 2 and fills the list exactly. The same object
  // may be listed many times; the entry after the last place throws.
  for (int i = 2; i < EffectFadeHub::MaximumObjects; ++i) hub->AddHideOnPlay(second, 1);
  EXPECT_THROW(hub->AddHideOnPlay(second, 1), IndexError);
}

TEST_F(EffectHubTest, StopsOnlyOnceAfterSeveralPlays) {
  hub->AutoStopMode = 0;
  int stops = 0;
  hub->Stopped.AddListener([&](EffectFadeHub&) { ++stops; });
  hub->Play({});
  Run(3);
  // This play at 3 s does not put off the stop, which comes between 3.9 and 4.1 s after the first
  // play. If this play had a stop of its own, it would fall into the next use and the count would
  // be 3.
  hub->Play({});
  Run(0.9f);
  EXPECT_TRUE(root->ActiveSelf());
  Run(0.2f);
  EXPECT_FALSE(root->ActiveSelf());
  root->SetActive(true);
  hub->Play({});
  Run(4.1f);
  EXPECT_FALSE(root->ActiveSelf()) << "an effect from a pool stops again";
  EXPECT_EQ(stops, 2);
}

TEST_F(EffectHubTest, MembersFindTheirHubAboveTheirOwnObject) {
  // The search begins at the parent, so a hub does not find itself.
  EXPECT_EQ(EffectFadeHub::FindAbove(*hub), nullptr);
  EXPECT_EQ(EffectFadeHub::FindAbove(*AddMember<HubPlayTrigger>()), hub);
}

TEST_F(EffectHubTest, LightsWorkWithoutAHub) {
  Ref<Light> light = GameObject::Create("Lamp", [](GameObject& lamp) {
                       lamp.AddComponent<Light>()->Intensity = 4;
                       Ref<HubLightFade> fade = lamp.AddComponent<HubLightFade>();
                       fade->FadeInDelay = 1;
                       fade->FadeInTime = 2;
                       fade->FadeOutDelay = 3;
                       fade->FadeOutTime = 2;
                     })->GetComponent<Light>();
  // The fade in lasts from 1 to 3 s and the fade out from 6 to 8 s, because the second delay
  // counts from the end of the first fade. The intensity set on the lamp, 4, is the peak: at 2 s
  // and at 7 s half of it is left.
  const std::pair<float, float> expected[] = {{0.9f, 0}, {1.1f, 2}, {1.2f, 4}, {2.6f, 4}, {1.2f, 2}, {1.1f, 0}};
  for (auto [seconds, intensity] : expected) {  // after 0.9, 2, 3.2, 5.8, 7 and 8.1 s
    Run(seconds);
    EXPECT_NEAR(light->Intensity, intensity, 0.12f);
  }
}

TEST_F(EffectHubTest, LoopingValueStartsAndStopsWithTheHub) {
  Ref<Material> material = New<Material>(Shader::Find(Shader::Define({.Name = "HubFadeTest"})));
  Ref<HubFloatFade> fade = AddMember<HubFloatFade>([&](HubFloatFade& member) {
    member.FadeInTime = member.FadeOutTime = 1;
    member.Loop = true;
    member.Material = material;
  });
  auto value = [&] { return material->GetFloat(fade->PropertyName); };
  // The second round shows that the fade starts from 0 again after it was switched off. The exact
  // 1 and 0 after 1.1 s show that the value stops at its limits.
  for (int round = 0; round < 2; ++round) {
    hub->IsOn = true;
    Run(0.5f);
    EXPECT_NEAR(value(), 0.5f, 0.05f);
    Run(0.6f);
    EXPECT_EQ(value(), 1);
    hub->IsOn = false;
    Run(0.5f);
    EXPECT_NEAR(value(), 0.5f, 0.05f);
    Run(0.6f);
    EXPECT_EQ(value(), 0);
  }
}

TEST_F(EffectHubTest, PooledEffectPulsesAtEachUse) {
  Ref<HubScalePulse> pulse =
      AddMember<HubScalePulse>([](HubScalePulse& member) { member.GetTransform()->SetLocalScale({1, 2, 1}); });
  // A pool deactivates the object before its first frame.
  root->SetActive(false);
  root->SetActive(true);
  for (int use = 0; use < 2; ++use) {
    // The factor is 2 sin t, which is 1 after π/6 s, so the axes show their starting sizes 1 and
    // 2. The end is the same size on all axes, without the old proportions. In the second use X is
    // 1 again, so the starting size is remembered and not read from the finished pulse.
    Run(Mathf::Pi / 6);
    EXPECT_NEAR(pulse->GetTransform()->LocalScale().X, 1, 0.06f) << "2 sin 30°";
    EXPECT_NEAR(pulse->GetTransform()->LocalScale().Y, 2, 0.12f);
    Run(1.2f);
    EXPECT_EQ(pulse->GetTransform()->LocalScale(), Vector3::One * 2);
    root->SetActive(false);
    root->SetActive(true);
  }
}

TEST_F(EffectHubTest, ObjectThatShrinksKeepsItsSizeUntilThePlay) {
  Ref<HubScalePulse> pulse = AddMember<HubScalePulse>([](HubScalePulse& member) {
    member.Mode = HubScalePulse::ShrinkOnPlay;
    member.MaxScale = 1;
  });
  for (int use = 0; use < 2; ++use) {
    Run(2);
    EXPECT_EQ(pulse->GetTransform()->LocalScale(), Vector3::One);
    hub->Play({});
    // The sine reaches 1 at π/2, about 1.57 s, so the 1.7 s of both runs are enough to shrink to
    // exactly zero. Activation must bring the full size back for the second use.
    Run(0.5f);
    EXPECT_NEAR(pulse->GetTransform()->LocalScale().X, 0.53f, 0.02f) << "1 - sin 0.5, use " << use;
    Run(1.2f);
    EXPECT_EQ(pulse->GetTransform()->LocalScale(), Vector3::Zero);
    root->SetActive(false);
    root->SetActive(true);
  }
}

TEST_F(EffectHubTest, MembersAppearSpinAndEmitWithTheHub) {
  Ref<GameObject> late = AddMember<HubListEntry>([](HubListEntry& member) {
                           member.ShowOnPlay = true;
                           member.Delay = 0.25f;
                         })->GetGameObject();
  Ref<HubSpinner> spinner = AddMember<HubSpinner>([&](HubSpinner& member) {
    member.Hub = hub;
    member.SpinOnPlay = true;
    member.SpinSpeed = 90;
    member.StartDelay = 0.5f;
  });
  // Switched off before the particle member is added, so that the smoke can only start with the
  // change to on below.
  hub->IsOn = false;
  Ref<HubParticleSwitch> smoke = AddMember<HubParticleSwitch>(
      [](HubParticleSwitch& member) { member.GetGameObject()->AddComponent<ParticleSystem>()->Stop(); });
  auto angle = [&] { return spinner->GetTransform()->LocalEulerAngles().Z; };
  Run(0.25f);
  EXPECT_FALSE(late->ActiveSelf());
  EXPECT_EQ(angle(), 0);
  hub->Play({});
  hub->IsOn = true;
  Run(0.5f);
  EXPECT_TRUE(late->ActiveSelf());
  // 45 degrees at 90 degrees per second means that it has been turning for the whole 0.5 s since
  // the play.
  EXPECT_NEAR(angle(), 45, 2);
  EXPECT_TRUE(smoke->Systems.at(0)->IsPlaying());
  Run(2);
  EXPECT_NEAR(angle(), 90, 2) << "it spins for a second";
  hub->IsOn = false;
  Run(0.1f);
  EXPECT_FALSE(smoke->Systems[0]->IsPlaying());
}

TEST_F(EffectHubTest, MembersMoveToThePositionOfThePlay) {
  root->GetTransform()->SetPosition({0, 0, 10});
  Ref<HitPointFollower> mark = AddMember<HitPointFollower>([](HitPointFollower& member) { member.Offset = 0.5f; });
  Run(0.1f);
  hub->Play({.Hit = {.Point = {0, 0, 30}}});
  // The offset leads back from the hit point towards the root at 10: 30 - 0.5 = 29.5. No frame
  // runs in between, so the play itself moves the member.
  EXPECT_EQ(mark->GetTransform()->Position(), Vector3(0, 0, 29.5f));
}

TEST_F(EffectHubTest, RepeaterShowsItsCopiesInTurnAndStopsWithTheLast) {
  Ref<GameObject> shot = GameObject::Prefab("Shot", [](GameObject& clone) {
    clone.AddComponent<EffectFadeHub>()->AutoStopMode = 0;
    clone.GetComponent<EffectFadeHub>()->AutoStopDelay = 0.5f;
    // The trigger needs a child object, because a member looks for its hub only above its own
    // object.
    clone.Child("Trigger")->AddComponent<HubPlayTrigger>();
  });
  hub->TravelDistance = 7;
  int plays = 0;
  hub->Played.AddListener([&](EffectFadeHub&, const EffectPlayArgs&) { ++plays; });
  Ref<HubRepeater> repeater = AddMember<HubRepeater>([&](HubRepeater& member) {
    member.ClonePrefab = shot;
    member.Duration = 1;
  });
  Run(0.2f);
  ASSERT_EQ(repeater->Clones.size(), 3u);
  EXPECT_EQ(repeater->Clones[2]->GetComponent<EffectFadeHub>()->TravelDistance, 7);
  EXPECT_EQ(plays, 1);
  // At 0.8 s all three copies have played, but the last one has not stopped yet and keeps the root
  // active. Plays of the copies are counted at the outer hub.
  Run(0.6f);
  EXPECT_EQ(plays, 3);
  EXPECT_TRUE(root->ActiveSelf());
  Run(0.5f);
  EXPECT_FALSE(root->ActiveSelf());
  root->SetActive(true);
  Run(0.8f);
  EXPECT_EQ(plays, 6) << "the same clones play again";
}

TEST_F(EffectHubTest, PooledLoopingLightWaitsForItsDelayOnlyOnce) {
  Ref<HubLightFade> fade = AddMember<HubLightFade>([](HubLightFade& member) {
    member.GetGameObject()->AddComponent<Light>()->Intensity = 4;
    member.FadeInDelay = 0.5f;
    member.FadeInTime = 0.25f;
    member.Loop = true;
  });
  hub->IsOn = true;
  // Light is null until the member has started, so this wait must come before the one for the
  // cycle. Both give up after 128 steps, which is 2 s, instead of hanging.
  for (int i = 0; i < 128 && fade->Light == nullptr; ++i) Run(1 / 64.0f);
  for (int i = 0; i < 128 && !fade->CycleFinished; ++i) Run(1 / 64.0f);
  ASSERT_TRUE(fade->CycleFinished);
  fade->GetGameObject()->SetActive(false);
  fade->GetGameObject()->SetActive(true);
  // One delay of 0.5 s leaves 0.125 s, half of the fade in, so the intensity is half of 4. With a
  // second delay the light would still be dark.
  Run(0.625f);
  EXPECT_NEAR(fade->Light->Intensity, 2, 0.6f);
}
