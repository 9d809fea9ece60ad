#pragma once

#include <map>

#include "platform/core/behaviour.h"

namespace platform {

class AudioSource;
class RenderTexture;

class VideoClip : public Object {
 public:
  VideoClip() = default;
  explicit VideoClip(std::string name, int width = 0, int height = 0, float length = 0)
      : Width(width), Height(height), Length(length) {
    SetName(std::move(name));
  }
  int Width = 0, Height = 0;  // pixels
  float Length = 0;           // seconds
  FIELDS(Object, Width, Height, Length)
};

/// Plays a film by the unscaled clock, once it is prepared.
class VideoPlayer : public EngineBehaviour {
 public:
  Ref<VideoClip> Clip;
  bool PlayOnAwake = false, Loop = false;
  Ref<RenderTexture> TargetTexture;
  EngineEvent<const Ref<VideoPlayer>&> PrepareCompleted;
  EngineEvent<const Ref<VideoPlayer>&> LoopPointReached;  // at each end of the film
  FIELDS(EngineBehaviour, Clip, PlayOnAwake, Loop, TargetTexture, PrepareCompleted, LoopPointReached)

  void Prepare();  // is done in a later frame, also on an inactive object
  bool IsPrepared() const { return prepared && prepared == Clip; }
  void Play();  // prepares first when need be
  void Stop();
  bool IsPlaying() const;

  void SetTargetAudioSource(int track, const Ref<AudioSource>& source) { sounds[track] = source; }
  Ref<AudioSource> GetTargetAudioSource(int track) const;

  void OnDisable() override;

 private:
  friend void RunFilms(double seconds);
  void Activated() override;
  void Deactivated() override;
  void FinishPreparing();
  void Advance(double seconds);

  Ref<VideoClip> prepared;
  int preparingSince = -1;  // the frame in which it was asked for
  bool isActive = false, isPlayWanted = false;
  double time = 0;
  std::map<int, Ref<AudioSource>> sounds;
};

}  // namespace platform
