/*
 * Checks small components that start or fade a sound. The first test compares the two moments at
 * which a source can start, and the second calls the switches directly and follows the state of
 * the player they share.
 */
#include "extras/audio/players/sound_switches.h"

#include "audio/players/sound_player.h"
#include "audio/sound_parts.h"
#include "render/postfx/fx_scene.h"

using namespace test;
using SoundSwitchesTest = FxScene;

TEST_F(SoundSwitchesTest, ASoundStartsUnlessItIsPlaying) {
  for (bool isLate : {false, true}) {
    Ref<AudioSource> source;
    GameObject::Create("Sound", [&](GameObject& object) {
      source = object.AddComponent<AudioSource>();
      source->Clip = New<AudioClip>("Wind", 10.0f);
      Ref<AudioStartOnce> starter = object.AddComponent<AudioStartOnce>();
      starter->Source = source;
      starter->UseSecondEntry = isLate;
    });
    // Without the second entry the sound plays as soon as the object is created; with it, only
    // after a frame.
    EXPECT_EQ(source->IsPlaying(), !isLate);
    Frame();
    EXPECT_TRUE(source->IsPlaying());
  }
}

TEST_F(SoundSwitchesTest, PrefabsStartAndFadeASoundByTheirEvents) {
  Ref<SoundPlayer> player = MakeSound<SoundPlayer>([](auto& p) { p.FadeInTime = 1; });
  Ref<SoundFadeSwitch> fade = GameObject::Create("Fade")->AddComponent<SoundFadeSwitch>();
  Ref<SoundPlaySwitch> play = GameObject::Create("Play")->AddComponent<SoundPlaySwitch>();
  fade->Player = play->Player = player;
  fade->FadeIn();
  EXPECT_EQ(player->State(), SoundPlayerState::FadingIn);
  Frame(10);
  fade->FadeOut();
  EXPECT_EQ(player->State(), SoundPlayerState::FadingOut);
  // The delay is stored in the player, so it must be set before Play, which also ends the
  // fade-out.
  play->SetStartDelay(2);
  play->Play();
  EXPECT_EQ(player->State(), SoundPlayerState::Playing);
  EXPECT_EQ(player->StartDelay, 2);
}
