/*
 * Runs a sound through the states Stopped, FadingIn, Playing and FadingOut. SetState either
 * applies the final volume at once or begins a fade, whose steps Update takes while the component
 * is enabled. When a fade reaches its limit, the player changes to the matching resting state and
 * needs no more updates.
 */
#include "audio/players/sound_player.h"

#include "platform/audio/audio_settings.h"
#include "platform/core/time.h"

namespace game {

REGISTER(SoundPlayer);

void SoundPlayer::Init() {
  if (Source->Clip) Source->SetTime(StartTime);
  SetFadeInTime(FadeInTime);
  SetFadeOutTime(FadeOutTime);
  StopNow();
}

void SoundPlayer::SetState(SoundPlayerState value) {
  using enum SoundPlayerState;
  SoundPlayerState previous = state;
  state = value;
  delayLeft = 0;
  switch (value) {
    case Playing:
      return ForcePlay();
    case Stopped:
      return ForceStop();
    case FadingIn:
      if (previous == FadingIn) return;
      if (previous != Playing) return BeginFade();
      // FadingIn is already stored above, so the state is put back: a playing sound has no fade to
      // do.
      state = Playing;
      return ForcePlay();
    case FadingOut:
      if (previous == FadingOut) return;
      if (previous != Stopped) return BeginFade();
      state = Stopped;
      return ForceStop();
  }
  throw ArgumentError("unknown state of a sound player: " + std::to_string(static_cast<int>(value)));
}

void SoundPlayer::ForcePlay() {
  volume = std::max(MinVolume, MaxVolume);
  Source->SetVolume(volume);
  SetEnabled(false);
  // Must come after SetEnabled(false), because StartSource enables Update again to count down the
  // start delay.
  StartSource();
}
void SoundPlayer::ForceStop() {
  volume = std::min(MinVolume, MaxVolume);
  Source->SetVolume(volume);
  SetEnabled(false);
  StopSource();
}

void SoundPlayer::BeginFade() {
  const bool rises = state == SoundPlayerState::FadingIn;
  if (rises) StartSource();
  // The volume is not reset, so a fade that reverses another one starts from where that one stood.
  const bool isNeeded = rises ? volume < MaxVolume : MinVolume < volume;
  rate = rises ? fadeInRate : fadeOutRate;
  if (!isNeeded || rate == 0) return SetState(rises ? SoundPlayerState::Playing : SoundPlayerState::Stopped);
  SetEnabled(true);
}

void SoundPlayer::StartSource() {
  if (Source->IsPlaying()) return;
  Source->SetTime(StartTime);
  Source->PlayScheduled(AudioSettings::DspTime() + StartDelay);
  delayLeft = StartDelay;
  SetEnabled(true);
}

void SoundPlayer::Update() {
  using enum SoundPlayerState;
  float seconds = Time::DeltaTime();
  if (delayLeft > 0) {
    // With a delay of 0.5 and frames of 0.2 seconds, the rest is 0.3, 0.1 and -0.1, so the fade
    // takes its first step in the third frame.
    delayLeft -= seconds;
    if (delayLeft > 0) return;
  }
  if (state == Stopped || state == Playing) return SetEnabled(false);
  volume = Clamped(volume + rate * seconds);
  Source->SetVolume(volume);
  // A fade-out ends at `MinVolume`, a fade-in at `MaxVolume`. Each fade can start at the other limit.
  if (state == FadingOut && volume <= MinVolume) {
    StopNow();
  } else if (state == FadingIn && volume >= MaxVolume) {
    PlayNow();
  }
}

void SoundPlayer::SetVolume(float value) {
  volume = Clamped(value);
  Source->SetVolume(volume);
}
void SoundPlayer::SetFadeInTime(float seconds) {
  FadeInTime = seconds;
  fadeInRate = RateFor(seconds);
}
void SoundPlayer::SetFadeOutTime(float seconds) {
  FadeOutTime = seconds;
  // Negative, so that Update can add the rate in both directions.
  fadeOutRate = -RateFor(seconds);
}
void SoundPlayer::SetMaxVolume(float value) {
  MaxVolume = value;
  // The field keeps its unclamped value, so the next change of a limit starts from it again.
  Source->SetVolume(Clamped(volume));
}
void SoundPlayer::SetMinVolume(float value) {
  MinVolume = value;
  Source->SetVolume(Clamped(volume));
}

}  // namespace game
