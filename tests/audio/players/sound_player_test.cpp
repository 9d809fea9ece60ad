/*
 * Drives a `SoundPlayer` through its fades frame by frame and compares the volume of its source
 * with the time that has passed. The log of `SoundCalls` shows when a start was scheduled and that
 * a fade which turns round does not start the clip again.
 */
#include "audio/players/sound_player.h"

#include <gtest/gtest.h>

#include "audio/sound_parts.h"
#include "platform/audio/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(SoundPlayer, FadesBetweenItsLimits) {
  Runtime runtime;
  Ref<SoundPlayer> player = MakeSound<SoundPlayer>([](auto& p) {
    p.FadeInTime = 1;
    p.FadeOutTime = 2;
    p.MaxVolume = 0.8f;
  });
  const AudioSource& source = *player->Source;
  player->FadeIn();
  runtime.Advance(0.5f, 0.1f);
  // The rate is 1 / `FadeInTime`, and `MaxVolume` just cuts it off: 0.5 s give 0.5. A fade scaled
  // to the maximum would be at 0.4.
  EXPECT_NEAR(source.Volume(), 0.5f, 0.001f);

  player->FadeOut();  // fades from the current volume, without a restart
  runtime.Advance(0.4f, 0.1f);
  // 0.5 - 0.4 / 2 = 0.3. The way back up to 0.8 then takes 0.5 s, so the 0.6 s below are enough.
  EXPECT_NEAR(source.Volume(), 0.3f, 0.001f);
  EXPECT_EQ(player->State(), SoundPlayerState::FadingOut);
  player->FadeIn();
  runtime.Advance(0.6f, 0.1f);
  EXPECT_EQ(player->State(), SoundPlayerState::Playing);
  EXPECT_FLOAT_EQ(source.Volume(), 0.8f);
  EXPECT_FALSE(player->Enabled());
  EXPECT_EQ(std::count_if(SoundCalls().begin(), SoundCalls().end(), [](auto& c) { return c.What == SoundCall::Play; }),
            1);

  player->FadeOut();
  runtime.Advance(1.7f, 0.1f);
  EXPECT_FALSE(source.IsPlaying());
  EXPECT_THROW(player->SetState(SoundPlayerState(5)), ArgumentError);
}

TEST(SoundPlayer, FadeWaitsForADelayedStart) {
  Runtime runtime;
  Ref<SoundPlayer> player = MakeSound<SoundPlayer>([](auto& p) {
    p.StartDelay = 2;
    p.FadeInTime = 1;
  });
  player->FadeIn();
  EXPECT_DOUBLE_EQ(SoundCalls().back().DspTime, 2);
  runtime.Advance(1.9f, 0.1f);
  EXPECT_EQ(player->Source->Volume(), 0);
  runtime.Advance(0.6f, 0.1f);
  // The sound began at 2 s and it is now 2.5 s, so half of the fade is done. The tolerance allows
  // for one frame of 0.1 s.
  EXPECT_NEAR(player->Source->Volume(), 0.5f, 0.11f);
}

// When a fade starts, the volume is already at one of the two limits. Only the other limit may end the fade.
TEST(SoundPlayer, FadeIsNotOverAtItsStart) {
  Runtime runtime;
  Ref<SoundPlayer> player = MakeSound<SoundPlayer>([](auto& p) { p.FadeInTime = 1; });
  player->FadeIn();
  runtime.Frame(0);  // the game is paused
  EXPECT_EQ(player->State(), SoundPlayerState::FadingIn);
  runtime.Advance(1.1f, 0.1f);

  player->SetMaxVolume(0.3f);  // below the current volume
  EXPECT_FLOAT_EQ(player->Source->Volume(), 0.3f);
  // The new maximum cuts the volume of the source, while the player's own volume stays at 1.
  EXPECT_EQ(player->Volume(), 1);
  player->FadeOut();
  runtime.Advance(0.6f, 0.1f);
  EXPECT_FALSE(player->Source->IsPlaying());
}
