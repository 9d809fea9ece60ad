#include "platform/audio/audio_mixer.h"

#include "platform/audio/testing.h"
#include "platform/core/per_run.h"
#include "platform/core/time.h"

namespace platform {

static PerRun<std::vector<SnapshotTransition>> transitions;
std::vector<SnapshotTransition>& SnapshotTransitions() { return transitions; }

float AudioMixer::GetFloat(const std::string& parameter) const {
  auto found = parameters.find(parameter);
  return found == parameters.end() ? 0 : found->second;
}

void AudioMixer::TransitionToSnapshots(const std::vector<Ref<AudioMixerSnapshot>>& snapshots,
                                       const std::vector<float>& weights, float seconds) {
  if (!Clocks().RunsByItself) transitions->push_back({this, snapshots, weights, seconds});
}

}  // namespace platform
