#pragma once

// What tests can do with sound, and read back; `AdvanceAudio` moves the audio clock alone.

#include <span>
#include <vector>

#include "platform/audio/audio.h"
#include "platform/audio/frame_steps.h"

namespace platform {

/// Runs the enabled sound filters of a source over samples of the test's choice.
void PumpSound(const Ref<AudioSource>& source, std::span<float> samples, int channels);

struct SoundCall {
  enum Kind { Play, Schedule, Pause, Stop } What;
  Ref<AudioSource> Source;
  double DspTime;  // at which it starts, or was paused or stopped
};
std::vector<SoundCall>& SoundCalls();  // in order

struct SnapshotTransition {
  Ref<AudioMixer> Mixer;
  std::vector<Ref<AudioMixerSnapshot>> Snapshots;
  std::vector<float> Weights;
  float Seconds;
};
std::vector<SnapshotTransition>& SnapshotTransitions();  // in order

}  // namespace platform
