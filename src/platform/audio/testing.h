#pragma once

// State of this folder that tests can set and read. `AdvanceAudio` advances only the audio clock.

#include <span>
#include <vector>

#include "platform/audio/audio.h"
#include "platform/audio/frame_steps.h"

namespace platform {

/// Runs the enabled sound filters of a source over the given samples.
void PumpSound(const Ref<AudioSource>& source, std::span<float> samples, int channels);

struct SoundCall {
  enum Kind { Play, Schedule, Pause, Stop } What;
  Ref<AudioSource> Source;
  double DspTime;  // time of the start, pause or stop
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
