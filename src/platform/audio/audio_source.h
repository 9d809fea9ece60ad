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
/// `IsPlaying` is true from the moment a start is scheduled to the end of a clip that does not loop, `Pause` or `Stop`.
class AudioSource : public EngineBehaviour {
 public:
  Ref<AudioClip> Clip;  // without one it plays for no time
  float Pitch = 1;
  bool Loop = false;
  bool PlayOnAwake = false;  // at each activation, before the `Awake` of the tree
  int Priority = 128;
  Ref<AudioMixerGroup> OutputAudioMixerGroup;

 private:
  float volume = 1;
  FIELDS(EngineBehaviour, Clip, Pitch, Loop, PlayOnAwake, Priority, OutputAudioMixerGroup, volume)

 public:
  float Volume() const { return volume; }
  void SetVolume(float value);  // clamps to 0..1
  float Time() const;           // seconds into the clip
  void SetTime(float seconds);

  bool IsPlaying() const { return run == Run::Playing; }
  void Play();                         // restarts a playing one, resumes a paused one
  void PlayDelayed(float seconds);     // of the audio clock
  void PlayScheduled(double dspTime);  // a moment of the audio clock
  void Pause();
  void Stop();  // also a scheduled start; back to the beginning

  void OnDisable() override;

 private:
  friend void AdvanceAudio(double seconds);
  friend std::vector<PlayingSource> PlayingSources();
  void Activated() override;
  void Deactivated() override;
  void StartAt(double moment);
  void End();
  void Hear();  // up to the present of the audio clock

  enum class Run : char { Stopped, Playing, Paused };
  Run run = Run::Stopped;
  bool isActive = false;
  double heardUntil = 0;  // on the audio clock; ahead of it for a scheduled start
  double time = 0;        // seconds into the clip
  unsigned starts = 0;
  float filterGain = NotFiltered;
  static constexpr float NotFiltered = -1;  // since its start
};

/// What a loudspeaker has to know of a source that plays.
struct PlayingSource {
  Ref<AudioSource> Source;
  unsigned Start;    // its number: each is heard anew
  double Delay;      // seconds until it begins
  float FilterGain;  // what the sound filters leave of it
};
std::vector<PlayingSource> PlayingSources();

}  // namespace platform
