/*
 * Fades a source by moving a level between 0 and 1 and multiplying it by the volume that the
 * source had at Init. StartFade sets the rate and enables the component, Update then takes one
 * step per frame, and StopFade disables it at either end.
 */
#include "audio/mixing/audio_fader.h"

#include "platform/audio/audio_settings.h"
#include "platform/core/time.h"

namespace game {

REGISTER(SimpleAudioFader);
REGISTER(DestroyingAudioFader);

void AudioFader::Init() {
  baseVolume = Source->Volume();
  StopFade();
}
void SimpleAudioFader::Init() {
  AudioFader::Init();
  SetLevel(0);
}

void AudioFader::PlayWithFade(float delay) {
  const bool fades = FadeInTime > ShortestFade;
  fades ? StartFade(1 / FadeInTime) : StopFade();
  // A sound that is still fading out keeps its level, so the fade-in continues from there without
  // a jump.
  if (!Source->IsPlaying() || !fades) {
    SetLevel(fades ? 0 : 1);
    ApplyVolume();
  }
  PlaySource(delay);
}

void AudioFader::FadeOutAndStop() {
  if (IsPlaying() && FadeOutTime > ShortestFade) {
    StartFade(-1 / FadeOutTime);
  } else {
    // With nothing to fade, the end comes at once, including the destruction in
    // DestroyingAudioFader.
    OnFadedOut();
  }
}

void AudioFader::PlaySource(float delay) {
  if (Source->IsPlaying()) return;
  if (delay <= 0) {
    Source->Play();
  } else {
    Source->PlayScheduled(AudioSettings::DspTime() + delay);
  }
}

void AudioFader::StartFade(float changePerSecond) {
  rate = changePerSecond;
  reachedZero = reachedOne = false;
  SetEnabled(true);
}
void AudioFader::StopFade() {
  reachedZero = reachedOne = false;
  SetEnabled(false);
}

void AudioFader::StepLevel() {
  float level = Level() + rate * Time::DeltaTime();
  // The sign of the rate matters: a fade-in starts at level 0 and must not count as faded out.
  reachedZero = reachedZero || (level <= 0 && rate < 0);
  reachedOne = reachedOne || (level >= 1 && rate > 0);
  SetLevel(level < 0 ? 0 : std::min(1.0f, level));
}

void AudioFader::Update() {
  StepLevel();
  ApplyVolume();
  if (reachedZero) {
    OnFadedOut();
  } else if (reachedOne) {
    StopFade();
  }
}

void AudioFader::OnFadedOut() {
  Source->Stop();
  StopFade();
}
void DestroyingAudioFader::OnFadedOut() {
  SimpleAudioFader::OnFadedOut();
  Destroy(Target);
}

}  // namespace game
