#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace platform {

struct ClipSamples;
struct HeardSound;
struct SoundList;

/// Turns lists into sound. Its voices follow the lists: what is new begins, what has gone fades out.
class SoundMixer {
 public:
  static constexpr int Rate = 48000;                                                 // pairs of samples in a second
  using ClipSource = std::function<std::optional<ClipSamples>(const std::string&)>;  // none: not yet

  explicit SoundMixer(ClipSource clips);
  ~SoundMixer();
  SoundMixer(const SoundMixer&) = delete;

  void Follow(const SoundList& list);
  void Mix(std::span<float> samples);  // left and right in turn, from -1 to 1

 private:
  static constexpr std::int64_t ShortestStep = 128;  // pairs; changes glide through a step
  struct Clip {
    unsigned Buffer = 0;
    double Seconds = 0;
  };
  struct Voice {
    unsigned Id = 0;  // of OpenAL
    int Source = 0;
    unsigned Start = 0;
    std::string Clip;
    double Seconds = 0;  // of the clip
    std::int64_t Due = 0;
    bool IsWanted = true, IsPlaying = false, Loops = false;
    float HighestTone = 0;
  };
  const Clip* Find(const std::string& name);
  Voice* VoiceOf(const HeardSound& sound);
  Voice* Begin(const HeardSound& sound);
  void Set(Voice& voice, const HeardSound& sound);
  void Leave(Voice& voice);
  bool IsEnding(const Voice& voice) const;
  std::int64_t NextStep(std::int64_t most);
  void EndVoices();

  ClipSource clips;
  ALCdevice_struct* device;
  ALCcontext_struct* context;
  unsigned filter = 0;
  std::map<std::string, Clip, std::less<>> buffers;
  std::vector<Voice> voices;
  std::vector<unsigned> freeIds;
  std::int64_t mixed = 0;  // pairs so far
};

}  // namespace platform
