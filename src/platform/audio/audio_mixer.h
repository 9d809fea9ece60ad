#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/core/object.h"

namespace platform {

class AudioMixerSnapshot : public Object {
 public:
  AudioMixerSnapshot() = default;
  explicit AudioMixerSnapshot(std::string name) { SetName(std::move(name)); }
  FIELDS(Object)
};

/// Keeps the parameters that the game exposes, in decibels, and the blends that were asked for.
class AudioMixer : public Object {
 public:
  void SetFloat(const std::string& parameter, float decibels) { parameters[parameter] = decibels; }
  float GetFloat(const std::string& parameter) const;  // 0 for one that was never set
  void TransitionToSnapshots(const std::vector<Ref<AudioMixerSnapshot>>& snapshots, const std::vector<float>& weights,
                             float seconds);

 private:
  std::map<std::string, float> parameters;
  FIELDS(Object, parameters)
};

class AudioMixerGroup : public Object {
 public:
  AudioMixerGroup() = default;
  explicit AudioMixerGroup(Ref<platform::AudioMixer> mixer) : AudioMixer(std::move(mixer)) {}
  Ref<platform::AudioMixer> AudioMixer;  // its owner
  FIELDS(Object, AudioMixer)
};

}  // namespace platform
