#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace platform {
class AudioSource;
class Slider;
class Toggle;
}  // namespace platform

namespace game {

/// Where a volume is stored. The keys never change: they are the players' saved settings.
struct VolumeChannelPrefs {
  std::string_view VolumeKey;
  float DefaultVolume;  // decibels
  std::string_view MuteKey;
};

/// The player's volumes, in decibels: 0 the battle, 1 the music, 2 the interface.
struct AudioVolumeSettings {
  // Names that the mixers expose.
  static constexpr std::string_view ParameterA = "Volume", ParameterB = "MenuVolume", ParameterC = "MusicVolume";
  static constexpr float MutedVolume = -80, QuietestVolume = -40,
                         LoudestVolume = 4;  // new players hear 0, which leaves them some room
  static constexpr std::array<VolumeChannelPrefs, 3> Channels{{{"BattleVolume", 0, "BattleMuted"},
                                                               {"MusicVolume", -3, "MusicMuted"},
                                                               {"InterfaceVolume", 0, "InterfaceMuted"}}};

  static float GetVolume(int channel);
  static void SetVolume(int channel, float decibels);
  static bool IsMuted(int channel);
  static void SetMuted(int channel, bool muted);
  static float EffectiveVolume(int channel) { return IsMuted(channel) ? MutedVolume : GetVolume(channel); }
};

// To a volume control whose player has changed something.
struct VolumeChangedEvent : EcsEvent {};
struct VolumeMutedEvent : EcsEvent {};

/// One volume on the settings screen; it stands beside the EntityBehaviour of its row.
class VolumeControl : public Behaviour, public IComponent {
 public:
  int Channel = 0;
  Ref<platform::Slider> Slider;   // decibels
  Ref<platform::Toggle> Audible;  // may be missing
  FIELDS(Behaviour, Channel, Slider, Audible)

  void OnEnable() override;
  void OnDisable() override;

 private:
  void Report();
};

/// Lets the player hear the volume that he is choosing; not that which the slider shows at first.
class VolumeSliderPreview : public Behaviour {
 public:
  static constexpr float RestartPause = 0.2f;  // seconds; a dragged slider changes in each frame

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
