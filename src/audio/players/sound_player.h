#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

enum class SoundPlayerState : std::int32_t { Playing = 1, Stopped, FadingIn, FadingOut };
NAMES(SoundPlayerState, Playing, Stopped, FadingIn, FadingOut)

/// Plays one source, with fades between two volumes and an optional delay. Enabled only while something changes.
class SoundPlayer : public Behaviour {
 public:
  float StartDelay = 0;      // seconds, measured by the audio clock
  float StartTime = 0;       // seconds into the clip
  float FadeOutTime = 0.5f;  // seconds for a change of the volume by 1
  float FadeInTime = 0;
  float MinVolume = 0;  // volume while stopped
  float MaxVolume = 1;  // volume while playing
  Ref<AudioSource> Source;
  FIELDS(Behaviour, StartDelay, StartTime, FadeOutTime, FadeInTime, MinVolume, MaxVolume, Source)

  void PlayNow() { SetState(SoundPlayerState::Playing); }
  void StopNow() { SetState(SoundPlayerState::Stopped); }
  void FadeIn() { SetState(SoundPlayerState::FadingIn); }
  void FadeOut() { SetState(SoundPlayerState::FadingOut); }
  void SetState(SoundPlayerState value);
  SoundPlayerState State() const { return state; }

  float Volume() const { return volume; }
  void SetVolume(float value);
  void SetFadeInTime(float seconds);
  void SetFadeOutTime(float seconds);
  // A new limit changes the volume of the source immediately. `Volume()` changes with the next fade or state.
  void SetMaxVolume(float value);
  void SetMinVolume(float value);

  static float RateFor(float seconds) { return seconds > 0 ? 1 / seconds : 0; }

  void Awake() override { Init(); }
  void Update() override;

 private:
  void Init();
  void ForcePlay();
  void ForceStop();
  void BeginFade();
  void StartSource();
  void StopSource() { Source->Stop(); }
  float Clamped(float value) const { return value < MinVolume ? MinVolume : std::min(MaxVolume, value); }

  SoundPlayerState state = SoundPlayerState::Stopped;
  float volume = 0;
  float fadeOutRate = 0, fadeInRate = 0, rate = 0;  // per second
  float delayLeft = 0;                              // seconds until the fade begins
};

}  // namespace game
