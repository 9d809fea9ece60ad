#pragma once

#include "platform/audio/audio_mixer.h"
#include "platform/core/behaviour.h"

namespace platform {

class AudioClip : public Object {
 public:
  AudioClip() = default;
  explicit AudioClip(std::string name, float length = 0) : Length(length) { SetName(std::move(name)); }
  float Length = 0;  // seconds
  FIELDS(Object, Length)
};

struct PlayingSource;

/// Plays a clip on the audio clock.
///
/// `IsPlaying` is true from the call that schedules a start until the clip has ended, `Pause` or `Stop`.
class AudioSource : public EngineBehaviour {
 public:
  Ref<AudioClip> Clip;  // without a clip, playing ends immediately
  float Pitch = 1;
  bool Loop = false;
  bool PlayOnAwake = false;  // plays at each activation, before the `Awake` of the tree
  int Priority = 128;
  Ref<AudioMixerGroup> OutputAudioMixerGroup;

 private:
  float volume = 1;
  FIELDS(EngineBehaviour, Clip, Pitch, Loop, PlayOnAwake, Priority, OutputAudioMixerGroup, volume)

 public:
  float Volume() const { return volume; }
  void SetVolume(float value);  // clamped to 0..1
  float Time() const;           // position in the clip, in seconds
  void SetTime(float seconds);

  bool IsPlaying() const { return run == Run::Playing; }
  void Play();                         // restarts a playing source, resumes a paused one
  void PlayDelayed(float seconds);     // counts seconds of the audio clock
  void PlayScheduled(double dspTime);  // `dspTime` is a time of the audio clock
  void Pause();
  void Stop();  // also cancels a scheduled start; returns to the beginning

  void OnDisable() override;

 private:
  friend void AdvanceAudio(double seconds);
  friend std::vector<PlayingSource> PlayingSources();
  void Activated() override;
  void Deactivated() override;
  void StartAt(double moment);
  void End();
  void Hear();  // advances the clip to the current time of the audio clock

  enum class Run : char { Stopped, Playing, Paused };
  Run run = Run::Stopped;
  bool isActive = false;
  double heardUntil = 0;  // time of the audio clock; in the future for a scheduled start
  double time = 0;        // position in the clip, in seconds
  unsigned starts = 0;
  float filterGain = NotFiltered;
  static constexpr float NotFiltered = -1;  // no filter has run since the start
};

/// What the sound output needs to know of a playing source.
struct PlayingSource {
  Ref<AudioSource> Source;
  unsigned Start;    // number of the start: a new number restarts the sound
  double Delay;      // seconds until it begins
  float FilterGain;  // gain that results from the sound filters
};
std::vector<PlayingSource> PlayingSources();

}  // namespace platform
