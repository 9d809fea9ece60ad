#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

/// Plays a sound once, also through a change of the scene, then destroys its object. Each kind of sound has a slot with
/// the time of its last play, so that the sound is not repeated too soon.
class OneShotSound : public Behaviour {
 public:
  Ref<AudioSource> Source;
  float Delay = -1;  // seconds
  FIELDS(Behaviour, Source, Delay)

  static bool CanReplay(int slot, float minInterval);
  static bool TryPlayThrottled(const Ref<GameObject>& prefab, int slot, float minInterval);
  static void PlayInstance(const Ref<GameObject>& prefab, int slot);
  void Play(int slot);

  void Awake() override { SetEnabled(false); }
  void Update() override { DestroyWhenDone(); }

 private:
  void DestroyWhenDone();
};

}  // namespace game
