/*
 * Tracks playback as positions that follow the audio clock, with a shared list of the playing
 * sources. StartAt adds a source to the list and End removes it, also for a pause. AdvanceAudio
 * moves the clock, lets the listed sources catch up, and then runs the filters of those still
 * playing to measure their gain. PlayingSources reports the result.
 */
#include "platform/audio/audio_source.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/audio/audio_settings.h"
#include "platform/audio/testing.h"
#include "platform/core/debug.h"
#include "platform/core/mathf.h"
#include "platform/core/time.h"

namespace platform {
namespace {

PerRun<std::vector<Ref<AudioSource>>> playingSources;
PerRun<std::vector<SoundCall>> soundCalls;

void Log(SoundCall call) {
  if (!Clocks().RunsByItself) soundCalls->push_back(std::move(call));
}

}  // namespace

std::vector<SoundCall>& SoundCalls() { return soundCalls; }

void AudioSource::SetVolume(float value) { volume = Mathf::Clamp01(value); }
float AudioSource::Time() const { return static_cast<float>(time); }
void AudioSource::SetTime(float seconds) { time = seconds; }

void AudioSource::Play() {
  const double now = AudioSettings::DspTime();
  // Only a source that is already being heard restarts. A paused one resumes, and one scheduled
  // for later keeps its position.
  if (run == Run::Playing && heardUntil <= now) time = 0;
  StartAt(now);
}

void AudioSource::PlayDelayed(float seconds) { PlayScheduled(AudioSettings::DspTime() + seconds); }
void AudioSource::PlayScheduled(double dspTime) { StartAt(dspTime); }

void AudioSource::StartAt(double moment) {
  if (!Enabled()) {
    Debug::LogWarning("The sound source of " + Name() + " is disabled and cannot play", this);
    return;
  }
  if (!isActive) return;  // hidden objects are silent on purpose, such as a vehicle that is being assembled
  const double now = AudioSettings::DspTime();
  Log({moment > now ? SoundCall::Schedule : SoundCall::Play, this, moment});
  ++starts;
  // A source that is playing already must not be listed twice, or its filters would run twice per
  // step.
  if (run != Run::Playing) {
    playingSources->push_back(this);
    filterGain = NotFiltered;
  }
  run = Run::Playing;
  // The position is accounted for up to this clock time. A future moment makes Hear wait; a past
  // one is raised to now, so nothing is skipped.
  heardUntil = std::max(moment, now);
  // Without a clip, an immediate start ends here, and a scheduled one ends in Hear once its moment
  // has passed.
  if (!Clip && heardUntil <= now) End();
}

void AudioSource::Pause() {
  Log({SoundCall::Pause, this, AudioSettings::DspTime()});
  if (run != Run::Playing) return;
  // End clears the position, so it is saved first and restored afterwards.
  const double position = time;
  End();
  run = Run::Paused;
  time = position;
}

void AudioSource::Stop() {
  Log({SoundCall::Stop, this, AudioSettings::DspTime()});
  End();
}

void AudioSource::End() {
  if (run == Run::Playing) std::erase(playingSources.Get(), Ref<AudioSource>(this));
  run = Run::Stopped;
  time = 0;
}

void AudioSource::Activated() {
  isActive = true;
  if (PlayOnAwake && Enabled()) Play();
}

void AudioSource::Deactivated() {
  isActive = false;
  End();
}

void AudioSource::OnDisable() { End(); }

void AudioSource::Hear() {
  const double now = AudioSettings::DspTime();
  if (now < heardUntil) return;
  // Only the time since the last update counts: from 1.0 to 1.1 at pitch 2, the position moves by
  // 0.2.
  time += (now - std::exchange(heardUntil, now)) * Pitch;
  constexpr double rounding = 1e-6;  // lets three steps of 0.1 s end a clip of 0.3 s
  const double length = Clip ? Clip->Length : 0;
  // Running backwards past 0 counts as an end too.
  if (time >= 0 && time + rounding < length) return;
  if (Loop && length > 0 && std::isfinite(time)) {
    // Whole lengths are removed: with a length of 0.3, 0.7 becomes 0.1 and -0.1 becomes 0.2. The
    // lower bound of 0 catches positions that the rounding wraps slightly early.
    time = std::max(0.0, time - std::floor((time + rounding) / length) * length);
  } else {
    End();
  }
}

void PumpSound(const Ref<AudioSource>& source, std::span<float> samples, int channels) {
  for (auto& filter : source->GetComponents<SoundFilter>()) {
    if (!filter) continue;
    auto* behaviour = dynamic_cast<Behaviour*>(filter.Pointer());
    if (behaviour && !behaviour->IsActiveAndEnabled()) continue;
    Guarded(behaviour, [&] { filter->OnAudioFilterRead(samples, channels); });
    // A filter can destroy the source, so the loop must stop then.
    if (!source) return;
  }
}

void AdvanceAudio(double seconds) {
  // While paused the clock stands still, so scheduled starts are put off as well.
  if (AudioListener::Pause) return;
  Clocks().Audio += seconds;
  const auto sources = *playingSources;  // a copy, because callbacks change the list
  for (auto& source : sources) source->Hear();
  for (auto& source : sources) {
    if (!source || !source->IsPlaying()) continue;
    std::array<float, 64 * 2> samples;
    // With an input of ones, the last output sample is the gain: a filter that halves its samples
    // leaves 0.5, and no filter leaves 1.
    samples.fill(1);
    PumpSound(source, samples, 2);
    if (source) source->filterGain = samples.back();
  }
}

std::vector<PlayingSource> PlayingSources() {
  std::vector<PlayingSource> found;
  if (AudioListener::Pause) return found;
  for (const auto& source : *playingSources) {
    if (!source) continue;
    float gain = source->filterGain;
    // A source with filters is silent until they have run for the first time.
    if (gain == AudioSource::NotFiltered) gain = source->GetComponent<SoundFilter>() ? 0 : 1;
    // A source scheduled 0.5 s ahead reports 0.5 as its delay.
    found.push_back({source, source->starts, source->heardUntil - AudioSettings::DspTime(), gain});
  }
  return found;
}

}  // namespace platform
