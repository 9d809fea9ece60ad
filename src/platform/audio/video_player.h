#pragma once

#include <map>

#include "platform/core/behaviour.h"

namespace platform {

class AudioSource;
class RenderTexture;
class Texture;

class VideoClip : public Object {
 public:
  VideoClip() = default;
  explicit VideoClip(std::string name, int width = 0, int height = 0, float length = 0)
      : Width(width), Height(height), Length(length) {
    SetName(std::move(name));
  }
  int Width = 0, Height = 0;           // pixels
  float Length = 0;                    // seconds
  std::vector<Ref<Texture>> Pictures;  // optional; each is shown for the same time
  FIELDS(Object, Width, Height, Length, Pictures)
};

/// Plays a video, once it is prepared. Uses the unscaled clock.
class VideoPlayer : public EngineBehaviour {
 public:
  Ref<VideoClip> Clip;
  bool PlayOnAwake = false, Loop = false;
  Ref<RenderTexture> TargetTexture;
  EngineEvent<const Ref<VideoPlayer>&> PrepareCompleted;
  EngineEvent<const Ref<VideoPlayer>&> LoopPointReached;  // sent at each end of the video
  FIELDS(EngineBehaviour, Clip, PlayOnAwake, Loop, TargetTexture, PrepareCompleted, LoopPointReached)

  void Prepare();  // completes in a later frame, also on an inactive object
  bool IsPrepared() const { return prepared && prepared == Clip; }
  void Play();  // prepares the video first if necessary
  void Stop();
  bool IsPlaying() const;
  Ref<Texture> Picture() const;  // the current picture; null if the video does not play or has no pictures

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
  int preparingSince = -1;  // frame of the request
  bool isActive = false, isPlayWanted = false;
  double time = 0;
  std::map<int, Ref<AudioSource>> sounds;
};

}  // namespace platform
