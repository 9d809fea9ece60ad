#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

// VolumeFadeOut and QuickVolumeFadeOut fade out their source while they are enabled. In prefabs they are disabled,
// until code enables them to end the sound.

class VolumeFadeOut : public Behaviour {
 public:
  Ref<AudioSource> Source;
  float Duration = 1.5f;  // seconds from full volume to silence
  FIELDS(Behaviour, Source, Duration)

  void SetDuration(float seconds);

  void Awake() override { SetDuration(Duration); }
  void Update() override;

 private:
  float rate = 0;  // per second
};

class QuickVolumeFadeOut : public Behaviour {
 public:
  static constexpr float Rate = 2;  // per second
  Ref<AudioSource> Source;
  FIELDS(Behaviour, Source)

  void Update() override;
};

/// Fades from the start of its object, in the fixed steps of the physics.
class TimedVolumeFade : public Behaviour {
 public:
  float Duration = 0;  // seconds
  float StartVolume = 0;
  FIELDS(Behaviour, Duration, StartVolume)

  void Awake() override;
  void FixedUpdate() override;

 private:
  Ref<AudioSource> source;
  float rate = 0;  // per second
};

}  // namespace game
