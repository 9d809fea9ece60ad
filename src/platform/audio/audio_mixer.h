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
  std::map<std::string, float> SnapshotWeights() const;  // at present, by name

 private:
  std::map<std::string, float> parameters;
  FIELDS(Object, parameters)

  struct Blend {
    std::map<std::string, float> From, To;
    double Start = 0, Seconds = 0;  // of the audio clock
  };
  Blend blend;
};

class AudioMixerGroup : public Object {
 public:
  AudioMixerGroup() = default;
  explicit AudioMixerGroup(Ref<platform::AudioMixer> mixer) : AudioMixer(std::move(mixer)) {}
  Ref<platform::AudioMixer> AudioMixer;    // its owner
  std::string VolumeParameter = "Volume";  // of the mixer, in decibels
  bool IsPlaced = false;                   // its sources sound from where they stand
  FIELDS(Object, AudioMixer, VolumeParameter, IsPlaced)
};

}  // namespace platform
