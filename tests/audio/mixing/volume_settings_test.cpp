/*
 * Checks the way of a volume from a slider to the mixers and into the stored settings. The tests
 * move sliders and toggles, then read the result back from `GameMixers` and `AudioVolumeSettings`.
 * Both outlast a row that is destroyed, so the later steps of a test build on the values that the
 * earlier ones have set.
 */
#include "audio/mixing/volume_settings.h"

#include <gtest/gtest.h>

#include "audio/mixing/game_mixers.h"
#include "audio/players/sound_prefabs.h"
#include "audio/sound_battle.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/machine/preferences.h"
#include "platform/ui/slider.h"
#include "platform/ui/toggle.h"

using namespace game;
using test::SoundBattle;

TEST(Volumes, SliderPlaysASoundAtTheSelectedVolume) {
  Runtime runtime;
  Ref<VolumeSliderPreview> preview;
  GameObject::Create("Preview", [&](GameObject& object) {
    preview = object.AddComponent<VolumeSliderPreview>();
    preview->Slider = object.AddComponent<Slider>();
    preview->Source = AddSound(object, {"Sample", 2, GameMixers::Get().BattleSounds});
  });
  preview->Slider->SetMinValue(-40);
  preview->Slider->SetValue(-40);
  preview->OnSliderChanged();
  EXPECT_FALSE(preview->Source->IsPlaying());
  preview->Slider->SetValue(-12);
  preview->OnSliderChanged();
  EXPECT_TRUE(preview->Source->IsPlaying());
  EXPECT_EQ(GameMixers::Get().Battle->GetFloat("Volume"), -12);

  // Drops the play of the step above, so that the count covers the drag alone.
  SoundCalls().clear();
  for (int frame = 0; frame < 60; ++frame) {  // the slider is dragged for a second
    runtime.Frame(1 / 60.0f);
    preview->OnSliderChanged();
  }
  // Five plays in 60 frames are one in about 12 frames, or 0.2 s. The sample lasts 2 s, so it
  // starts again while it still sounds, but not with each call.
  EXPECT_NEAR(std::ranges::count(SoundCalls(), SoundCall::Play, &SoundCall::What), 5, 1);

  preview->GetGameObject()->SetActive(false);
  preview->GetGameObject()->AddComponent<VolumeControl>()->Slider = preview->Slider;
  AudioVolumeSettings::SetMuted(0, true);
  preview->Slider->SetValue(-5);
  // The channel is muted now, so the preview has to leave the mixer at the -12 from before. If it
  // ignored the mute, it would write -5.
  preview->OnSliderChanged();
  EXPECT_EQ(GameMixers::Get().Battle->GetFloat("Volume"), -12) << "it is switched off";
}

TEST(Volumes, AreAppliedAtTheStartAndWithEveryChange) {
  SoundBattle world;
  const GameMixers& mixers = GameMixers::Get();
  // The order is battle, music, interface, menu. Channel 2 drives the last two together, which is
  // why one slider turns both into -7 below.
  auto volumes = [&] {
    return std::vector{mixers.Battle->GetFloat("Volume"), mixers.Menu->GetFloat("MusicVolume"),
                       mixers.Interface->GetFloat("Volume"), mixers.Menu->GetFloat("MenuVolume")};
  };
  EXPECT_EQ(volumes(), (std::vector<float>{0, -3, 0, 0}));

  auto row = [&](int channel) {
    return GameObject::Create("Row",
                              [&](GameObject& object) {
                                object.AddComponent<EntityBehaviour>()->EnableScoped = true;
                                VolumeControl& control = *object.AddComponent<VolumeControl>();
                                control.Channel = channel;
                                Ref<Slider> slider = object.Child("Slider")->AddComponent<Slider>();
                                // The range has to hold the volumes of this test, from -10 to -3,
                                // before the control shows one in the slider.
                                slider->SetMinValue(-40);
                                slider->SetMaxValue(10);
                                control.Slider = slider;
                                control.Audible = object.Child("Audible")->AddComponent<Toggle>();
                              })
        ->GetComponent<VolumeControl>();
  };
  Ref<VolumeControl> music = row(1), interface = row(2);
  EXPECT_EQ(music->Slider->Value(), -3);
  EXPECT_TRUE(music->Audible->IsOn());
  interface->Slider->SetValue(-7);
  EXPECT_EQ(volumes(), (std::vector<float>{0, -3, -7, -7}));
  music->Slider->SetValue(-10);
  // Switching off puts -80 into the mixer, while the settings keep the -10 apart from the mute.
  music->Audible->SetIsOn(false);
  EXPECT_EQ(volumes(), (std::vector<float>{0, -80, -7, -7}));
  EXPECT_EQ(AudioVolumeSettings::GetVolume(1), -10);
  EXPECT_TRUE(AudioVolumeSettings::IsMuted(1));

  Object::DestroyImmediate(music->GetGameObject());
  music = row(1);  // as if the screen was opened again
  EXPECT_EQ(music->Slider->Value(), -10);
  EXPECT_FALSE(music->Audible->IsOn());
  EXPECT_EQ(volumes()[1], -80);
  // A stored 2 does not count as muted, although it is not zero.
  PlayerPrefs::SetInt("MusicMuted", 2);
  EXPECT_FALSE(AudioVolumeSettings::IsMuted(1));
  // Channels 0 to 2 are known. Another number throws and does not give a default volume.
  EXPECT_THROW(AudioVolumeSettings::GetVolume(3), KeyNotFoundError);
}
