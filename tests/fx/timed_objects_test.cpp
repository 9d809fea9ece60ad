/*
 * Checks components that hide, show or destroy objects after a time, with the clock moved by hand.
 * The checks lie shortly before and after each deadline. Destruction is seen by a Ref that turns
 * false, deactivation by the state of the object.
 */
#include "fx/timed_objects.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "extras/audio/players/fading_sound.h"
#include "fx/vehicle_model/model_parts_world.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"
#include "support/menu_world.h"

using testing::ElementsAre;
using testing::EndsWith;
using namespace test;
using namespace game;

TEST(TimedObjects, DeactivatesItsObjectAfterTheDelay) {
  Runtime runtime;
  Ref<GameObject> object = GameObject::Create("Effect");
  object->AddComponent<DelayedDeactivate>();
  for (int i = 0; i < 2; ++i) {
    // The object is still active after 2.9 s and inactive after 3.3 s. The second pass shows that
    // activating it starts the delay again.
    runtime.Advance(2.9f, 0.1f);
    EXPECT_TRUE(object->ActiveSelf());
    runtime.Advance(0.4f, 0.1f);
    EXPECT_FALSE(object->ActiveSelf());
    object->SetActive(true);
  }
  runtime.Advance(2, 0.1f);
  // Two seconds of the delay have passed. If they still counted, the next 2.9 s would make 4.9 s
  // and the object would be off.
  object->SetActive(false);
  object->SetActive(true);
  runtime.Advance(2.9f, 0.1f);
  EXPECT_TRUE(object->ActiveSelf()) << "each time anew";
}

TEST(TimedObjects, ShowsTheObjectAgainUnlessCancelled) {
  Runtime runtime;
  Ref<TimedReshow> hider = GameObject::Create("Hider")->AddComponent<TimedReshow>();
  hider->Target = GameObject::Create("Hidden");
  hider->Hide();
  runtime.Advance(0.9f, 0.1f);
  EXPECT_FALSE(hider->Target->ActiveSelf());
  runtime.Advance(0.3f, 0.1f);
  EXPECT_TRUE(hider->Target->ActiveSelf());
  hider->Hide();
  hider->CancelShow();
  runtime.Advance(2, 0.1f);
  EXPECT_FALSE(hider->Target->ActiveSelf());
}

using TimedObjectsTest = SceneEffectsTest;

TEST_F(TimedObjectsTest, EffectsEndByThemselves) {
  Ref<GameObject> root = GameObject::Create("Root");
  root->Child("Part")->AddComponent<TimedSelfDestroy>()->DestroyRoot = true;
  Ref<SoundInstance> sound = Make<SoundInstance>("Sound", [](SoundInstance& made) {
    made.Source = made.GetGameObject()->AddComponent<AudioSource>();
    made.Source->Clip = New<AudioClip>("Hum", 100.0f);
    made.FadeOutTime = 0.25f;
  });
  sound->PlayWithFade();
  Run(1.1f);
  sound->FadeOutAndStop();
  Run(0.3f);
  EXPECT_FALSE(sound->IsPlaying());
  EXPECT_TRUE(sound);
  // The root still exists after 1.4 s and is gone after 1.75 s, although the component sits on its
  // child.
  EXPECT_TRUE(root);
  Run(0.35f);
  EXPECT_FALSE(sound);
  EXPECT_FALSE(root);
}

TEST(TimedObjects, WaitsUntilTheTimeHasPassed) {
  Runtime runtime;
  const auto object = GameObject::Create("Brief");
  object->AddComponent<DestroyAtTime>()->DestroyTime = 0.5f;
  // Reaching 0.5 s exactly is not enough; only the frame after it removes the object.
  runtime.Frame(0.5f);
  EXPECT_TRUE(object);
  runtime.Frame(0.01f);
  EXPECT_FALSE(object);
}
