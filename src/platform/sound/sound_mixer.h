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

/// Plays lists of sounds. New sounds start a voice; voices of missing sounds fade out.
class SoundMixer {
 public:
  static constexpr int Rate = 24000;  // pairs of samples per second; the clips have the same rate
  using ClipRequest = std::function<void(const std::string&)>;

  explicit SoundMixer(ClipRequest want);  // `want` is called with each list until the clip is available
  ~SoundMixer();
  SoundMixer(const SoundMixer&) = delete;

  void Add(const std::string& name, const ClipSamples& samples);  // can be called on any thread; may take a while
  void Follow(const SoundList& list);
  void Mix(std::span<float> samples);  // interleaved left and right samples, from -1 to 1

 private:
  static constexpr std::int64_t ShortestStep = 64;  // pairs of samples; volumes change gradually within a step
  struct Clip {
    unsigned Buffer = 0;
    double Seconds = 0;
  };
  struct Voice {
    unsigned Id = 0;  // OpenAL's source
    int Source = 0;
    unsigned Start = 0;
    std::string Clip;
    double Seconds = 0;  // length of the clip
    std::int64_t Due = 0;
    bool IsWanted = true, IsPlaying = false, Loops = false;
    float HighGain = -1;  // gain of high frequencies; -1 if unknown
    bool Echoes = false;
  };
  Clip Find(const std::string& name);  // has no buffer until the clip is available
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
  EchoWalls walls;  // properties that the echo has now
  float echoGain = 0;
  bool hasEcho = false;
  std::mutex mutex;  // guards the clips
  std::map<std::string, Clip> clips;
  std::vector<Voice> voices;
  std::vector<unsigned> freeIds;
  std::int64_t mixed = 0;  // pairs of samples mixed so far
};

}  // namespace platform
