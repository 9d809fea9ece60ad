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

/// Stores the parameters that the game can set, in decibels, and transitions between snapshots.
class AudioMixer : public Object {
 public:
  void SetFloat(const std::string& parameter, float decibels) { parameters[parameter] = decibels; }
  float GetFloat(const std::string& parameter) const;  // 0 if it was never set
  void TransitionToSnapshots(const std::vector<Ref<AudioMixerSnapshot>>& snapshots, const std::vector<float>& weights,
                             float seconds);
  std::map<std::string, float> SnapshotWeights() const;  // current weights, by name

 private:
  std::map<std::string, float> parameters;
  FIELDS(Object, parameters)

  struct Blend {
    std::map<std::string, float> From, To;
    double Start = 0, Seconds = 0;  // Start is a time of the audio clock
  };
  Blend blend;
};

class AudioMixerGroup : public Object {
 public:
  AudioMixerGroup() = default;
  explicit AudioMixerGroup(Ref<platform::AudioMixer> mixer) : AudioMixer(std::move(mixer)) {}
  Ref<platform::AudioMixer> AudioMixer;    // the mixer that contains this group
  std::string VolumeParameter = "Volume";  // name of the mixer's parameter, in decibels
  bool IsPlaced = false;                   // whether its sounds come from the position of their sources
  FIELDS(Object, AudioMixer, VolumeParameter, IsPlaced)
};

}  // namespace platform
