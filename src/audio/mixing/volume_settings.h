#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace platform {
class AudioSource;
class Slider;
class Toggle;
}  // namespace platform

namespace game {

/// The keys of a saved volume. They must never change, because players have settings with these keys.
struct VolumeChannelPrefs {
  std::string_view VolumeKey;
  float DefaultVolume;  // decibels
  std::string_view MuteKey;
};

/// The player's volumes in decibels: 0 is the battle, 1 the music, 2 the interface.
struct AudioVolumeSettings {
  // Names of the mixers' parameters.
  static constexpr std::string_view ParameterA = "Volume", ParameterB = "MenuVolume", ParameterC = "MusicVolume";
  static constexpr float MutedVolume = -80, QuietestVolume = -40,
                         LoudestVolume = 4;  // louder than the default of 0, so that players can also increase a volume
  static constexpr std::array<VolumeChannelPrefs, 3> Channels{{{"BattleVolume", 0, "BattleMuted"},
                                                               {"MusicVolume", -3, "MusicMuted"},
                                                               {"InterfaceVolume", 0, "InterfaceMuted"}}};

  static float GetVolume(int channel);
  static void SetVolume(int channel, float decibels);
  static bool IsMuted(int channel);
  static void SetMuted(int channel, bool muted);
  static float EffectiveVolume(int channel) { return IsMuted(channel) ? MutedVolume : GetVolume(channel); }
};

// To a volume control that the player has changed.
struct VolumeChangedEvent : EcsEvent {};
struct VolumeMutedEvent : EcsEvent {};

/// One volume on the settings screen. On the same object as the EntityBehaviour of its row.
class VolumeControl : public Behaviour, public IComponent {
 public:
  int Channel = 0;
  Ref<platform::Slider> Slider;   // decibels
  Ref<platform::Toggle> Audible;  // optional
  FIELDS(Behaviour, Channel, Slider, Audible)

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Report();
};

/// Plays a sound at the volume that the player selects. Ignores the initial value of the slider.
class VolumeSliderPreview : public Behaviour {
 public:
  // Seconds between two sounds, because a dragged slider changes in every frame.
  static constexpr float RestartPause = 0.2f;

  Ref<platform::Slider> Slider;
  Ref<AudioSource> Source;
  FIELDS(Behaviour, Slider, Source)

  void OnSliderChanged();
  void OnEnable() override { InvokeAfter(0, &VolumeSliderPreview::Listen); }
  void OnDisable() override;

 private:
  void Listen();
  float startedAt = 0;
};

}  // namespace game
