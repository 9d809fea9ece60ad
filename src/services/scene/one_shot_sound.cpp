/*
 * Plays a sound on its own copy of a prefab, which outlives scene changes and destroys itself.
 * Play records the start time in a slot shared by all instances, and CanReplay compares that time
 * with the audio clock.
 */
#include "services/scene/one_shot_sound.h"

#include "platform/audio/audio_settings.h"

namespace game {

REGISTER(OneShotSound);

// In seconds of the audio clock, for each slot.
static PerRun<std::array<double, 2>> lastPlayTimes(std::array{-1.0, -1.0});

bool OneShotSound::CanReplay(int slot, float minInterval) {
  double last = At(*lastPlayTimes, slot);
  // A negative time means that the slot has not played yet. After a start at 10 with an interval
  // of 0.5, 10.3 is too soon and 10.5 is allowed.
  return last < 0 || !(minInterval > AudioSettings::DspTime() - last);
}

bool OneShotSound::TryPlayThrottled(const Ref<GameObject>& prefab, int slot, float minInterval) {
  if (!CanReplay(slot, minInterval)) return false;
  PlayInstance(prefab, slot);
  return true;
}

// Does not check the interval, but the play still counts for later checks.
void OneShotSound::PlayInstance(const Ref<GameObject>& prefab, int slot) {
  Ref<GameObject> instance = Instantiate(prefab);
  DontDestroyOnLoad(instance);
  instance->GetComponent<OneShotSound>()->Play(slot);
}

void OneShotSound::Play(int slot) {
  double start = AudioSettings::DspTime();
  if (Delay <= 0) {
    Source->Play();
    Destroy(GetGameObject(), Source->Clip->Length);
  } else {
    start += Delay;
    Source->PlayScheduled(start);
    // Awake disabled the component; enabling it lets Update watch for the end of the sound.
    SetEnabled(true);
  }
  // With a delay this time lies ahead, so the elapsed time is negative and CanReplay refuses even
  // an interval of 0 until the sound is due.
  At(*lastPlayTimes, slot) = start;
}

void OneShotSound::DestroyWhenDone() {
  if (!Source->IsPlaying()) Destroy(GetGameObject());
}

}  // namespace game
