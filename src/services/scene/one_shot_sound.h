#pragma once

#include "framework/framework.h"
#include "platform/audio/audio_source.h"

namespace game {

/// On the prefab of a sound that plays once, through scene changes, and removes itself. Not too often: each kind of
/// sound has a slot that remembers its last play.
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
