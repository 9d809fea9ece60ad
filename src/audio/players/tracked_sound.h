#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On the prefab of a sound that plays once, then destroys itself. All tracked sounds can be stopped together.
class TrackedSound : public Behaviour {
 public:
  Ref<AudioSource> Source;
  FIELDS(Behaviour, Source)

  void Play(float delay, float volume, bool track);  // `delay` is in seconds
  void Stop() { Source->Stop(); }
  static void StopAll();

  void OnDestroy() override;

 private:
  bool hasPlayed = false;
};

}  // namespace game
