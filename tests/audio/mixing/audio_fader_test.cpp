/*
 * Checks how faders change volume over time, what happens when a fade is interrupted, and that a
 * fader can destroy its target once it is silent.
 */
#include "audio/mixing/audio_fader.h"

#include <gtest/gtest.h>

#include "audio/sound_parts.h"
#include "platform/audio/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(AudioFader, FadesItsOriginalVolumeAndDestroysItsTarget) {
  Runtime runtime;
  Ref<DestroyingAudioFader> fader = MakeSound<DestroyingAudioFader>([](auto& f) {
    f.Source->SetVolume(0.5f);
    f.FadeOutTime = 2;
    f.Target = f.GetGameObject();
  });
  fader->PlayWithFade(2.5f);
  EXPECT_DOUBLE_EQ(SoundCalls().back().DspTime, 2.5);
  // The fade-in takes 1 s, so half a second gives half of the original volume: 0.5 * 0.5 = 0.25.
  // Only the clip waits for the 2.5 s.
  runtime.Advance(0.5f, 0.1f);
  EXPECT_NEAR(fader->Source->Volume(), 0.25f, 0.001f) << "the fade does not wait";
  fader->PlayWithFade();
  EXPECT_NEAR(fader->Level(), 0.5f, 0.001f) << "and goes on";

  // A full fade-out takes 2 s, but the level is only 0.5, so 1 s is enough: the object lives at
  // 0.9 s and is gone at 1.1 s.
  fader->FadeOutAndStop();
  runtime.Advance(0.9f, 0.1f);
  EXPECT_TRUE(fader);
  runtime.Advance(0.2f, 0.1f);
  EXPECT_FALSE(fader);
}

TEST(AudioFader, VolumeChangesImmediatelyWithoutAFadeTime) {
  Runtime runtime;
  // A time this short counts as no fade, so the volume is full before a frame has run.
  Ref<SimpleAudioFader> fader = MakeSound<SimpleAudioFader>([](auto& f) { f.FadeInTime = 0.01f; });
  fader->PlayWithFade();
  EXPECT_EQ(fader->Source->Volume(), 1);
  fader->FadeOutAndStop();
  runtime.Advance(0.5f, 0.1f);
  fader->PlayWithFade();  // during the fade-out
  EXPECT_EQ(fader->Source->Volume(), 1);
  // With no fade left to do, the fader switches itself off.
  EXPECT_FALSE(fader->Enabled());
}
