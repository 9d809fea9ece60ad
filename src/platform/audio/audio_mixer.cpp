/*
 * Stores mixer parameters and blends snapshot weights linearly along the audio clock. Nothing
 * advances step by step: a transition records its two ends and its start, and the weights are
 * calculated whenever they are requested.
 */
#include "platform/audio/audio_mixer.h"

#include <algorithm>

#include "platform/audio/audio_settings.h"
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
  // The current weights are read before the old blend is replaced, so interrupting a transition
  // causes no jump.
  blend = {SnapshotWeights(), {}, AudioSettings::DspTime(), seconds};
  // Surplus entries of the longer list are ignored, and weights of equal names add up.
  for (std::size_t i = 0; i < std::min(snapshots.size(), weights.size()); ++i) {
    if (snapshots[i]) blend.To[snapshots[i]->Name()] += weights[i];
  }
  if (!Clocks().RunsByItself) transitions->push_back({this, snapshots, weights, seconds});
}

std::map<std::string, float> AudioMixer::SnapshotWeights() const {
  const double passed = AudioSettings::DspTime() - blend.Start;
  // After 0.5 s of 2 s the share is 0.25. A duration of 0 gives 1 without dividing.
  const float share = passed < blend.Seconds ? static_cast<float>(passed / blend.Seconds) : 1;
  std::map<std::string, float> weights;
  for (const auto& [name, weight] : blend.From) weights[name] += weight * (1 - share);
  for (const auto& [name, weight] : blend.To) weights[name] += weight * share;
  std::erase_if(weights, [](const auto& entry) { return entry.second == 0; });
  return weights;
}

}  // namespace platform
