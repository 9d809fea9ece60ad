/*
 * Checks that a reverb blend moves a filter from one preset to the other over time, ends by itself
 * and can run back.
 */
#include "audio/surroundings/reverb_blend.h"

#include <gtest/gtest.h>

#include "platform/runtime/runtime.h"

using namespace game;

TEST(ReverbBlend, BlendsToTheSecondPresetAndBack) {
  Runtime runtime;
  Ref<ReverbBlend> reverb;
  GameObject::Create("Cabin", [&](GameObject& object) {
    reverb = object.AddComponent<ReverbBlend>();
    // Switched off before its fields are set, so that it stays idle until BlendIn enables it.
    reverb->SetEnabled(false);
    reverb->Filter = object.AddComponent<AudioReverbFilter>();
    reverb->PresetA.Room = -1000;
    reverb->PresetB.Room = 0;
    reverb->PresetB.DecayTime = 3;
    reverb->CurveIn = AnimationCurve::Linear(0, 0, 1, 1.4f);
    reverb->CurveOut = AnimationCurve::Linear(0, 0, 1, 1);
  });
  reverb->BlendIn();
  runtime.Frame(0);
  ASSERT_TRUE(reverb->Enabled()) << "a paused game does not end it";
  runtime.Advance(0.25f, 0.05f);
  // Halfway through a blend of 0.5 s the curve gives 0.7, so Room is -1000 + 0.7 * 1000 = -300.
  EXPECT_NEAR(reverb->Filter->Room, -300, 1);
  runtime.Advance(0.3f, 0.05f);
  EXPECT_EQ(reverb->Filter->Room, 0) << "an overshooting curve gives the preset";
  EXPECT_EQ(reverb->Filter->DecayTime, 3);

  reverb->BlendOut();
  runtime.Advance(0.3f, 0.05f);
  // The tolerance accepts -610 to -490, which is roughly half of the way back to the first preset.
  EXPECT_NEAR(reverb->Filter->Room, -550, 60);
  runtime.Advance(0.35f, 0.05f);
  EXPECT_FALSE(reverb->Enabled());
  EXPECT_FALSE(reverb->Filter->Enabled());
}
