/*
 * Plays the music and signals of a battle by cloning prefabs below a parent transform. PlaySource
 * also sets the time at which its clone is destroyed, while PlayTrack returns the fader and leaves
 * its end to the caller.
 */
#include "audio/battle/battle_sound_bank.h"

#include "platform/audio/audio_settings.h"
#include "platform/core/random.h"
#include "services/scene/scene_object_util.h"

namespace game {

REGISTER(BattleSoundBank);

void BattleSoundBank::Mount(const Ref<Transform>& sound, const Ref<Transform>& parent) {
  SceneObjectUtil::AttachAndReset(sound, parent);
  sound->SetLocalScale(Vector3::One);
}

void BattleSoundBank::PlaySource(const Ref<AudioSource>& prefab, const Ref<Transform>& parent, float delay) const {
  Ref<AudioSource> sound = Instantiate(prefab);
  Mount(sound->GetTransform(), parent);
  if (delay > 0) {
    sound->PlayScheduled(AudioSettings::DspTime() + delay);
  } else {
    sound->Play();
  }
  // The lifetime counts from now and so has to include the delay: a clip of 3 s with a delay of 2
  // s goes after 6 s. The default delay of -1 counts as 0.
  Destroy(sound->GetGameObject(), sound->Clip->Length + std::max(delay, 0.0f) + 1);
}
void BattleSoundBank::PlayRandom(const Ref<Transform>& parent, float delay) const {
  if (RandomSounds.empty()) return;
  PlaySource(RandomSounds[Random::Range(0, static_cast<int>(RandomSounds.size()))], parent, delay);
}

Ref<AudioFader> BattleSoundBank::PlayTrack(const Ref<AudioFader>& prefab, const Ref<Transform>& parent,
                                           float delay) const {
  Ref<AudioFader> track = Instantiate(prefab);
  Mount(track->GetTransform(), parent);
  track->PlayWithFade(delay);
  return track;
}

}  // namespace game
