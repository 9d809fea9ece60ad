#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "platform/sound/sound_list.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace platform {

struct ClipSamples;

/// Turns lists into sound. Its voices follow the lists: what is new begins, what has gone fades out.
class SoundMixer {
 public:
  static constexpr int Rate = 24000;  // pairs of samples in a second: that of the clips, none of which is shrill
  using ClipRequest = std::function<void(const std::string&)>;

  explicit SoundMixer(ClipRequest want);  // called with each list until the clip is there
  ~SoundMixer();
  SoundMixer(const SoundMixer&) = delete;

  void Add(const std::string& name, const ClipSamples& samples);  // from any thread: it may take a while
  void Follow(const SoundList& list);
  void Mix(std::span<float> samples);  // left and right in turn, from -1 to 1

 private:
  static constexpr std::int64_t ShortestStep = 64;  // pairs; changes glide through a step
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
    float HighGain = -1;  // of high tones; not known yet
    bool Echoes = false;
  };
  Clip Find(const std::string& name);  // without a buffer until it is there
  Voice* VoiceOf(const HeardSound& sound);
  Voice* Begin(const HeardSound& sound);
  void Set(Voice& voice, const HeardSound& sound);
  void SetEcho(const HeardEcho& echo);
  static void Connect(Voice& voice, unsigned slot);
  bool IsEnding(const Voice& voice) const;
  std::int64_t NextStep(std::int64_t most);
  void EndVoices();

  ClipRequest want;
  ALCdevice_struct* device;
  ALCcontext_struct* context;
  unsigned filter = 0;
  unsigned echo = 0, echoSlot = 0;
  EchoWalls walls;  // of the echo
  float echoGain = 0;
  bool hasEcho = false;
  std::mutex mutex;  // of the clips
  std::map<std::string, Clip> clips;
  std::vector<Voice> voices;
  std::vector<unsigned> freeIds;
  std::int64_t mixed = 0;  // pairs so far
};

}  // namespace platform
