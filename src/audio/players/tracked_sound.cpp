/*
 * Plays a sound once and keeps tracked sources in a shared set until they are destroyed or stopped
 * together.
 */
#include "audio/players/tracked_sound.h"

namespace game {

REGISTER(TrackedSound);

static PerRun<OrderedSet<Ref<AudioSource>>> trackedSources;

void TrackedSound::Play(float delay, float volume, bool track) {
  Source->SetVolume(volume);
  if (delay <= 0) {
    Source->Play();
  } else {
    Source->PlayDelayed(delay);
  }
  // The delay extends the life of the object: a clip of 1 second, delayed by 0.3, is destroyed
  // after 1.3 seconds.
  Destroy(GetGameObject(), Source->Clip->Length + std::max(delay, 0.0f));
  if (track) trackedSources->Add(Source);
  hasPlayed = true;
}

void TrackedSound::StopAll() {
  for (const Ref<AudioSource>& source : trackedSources->Values()) {
    if (source) source->Stop();
  }
  trackedSources->clear();
}

void TrackedSound::OnDestroy() {
  if (hasPlayed) trackedSources->Remove(Source);
}

}  // namespace game
