/*
 * Plays battle sounds and tracks from prefabs and compares the scores of the sides. A sound is
 * cloned, mounted and destroyed after its clip, whereas a track goes back to the caller, who has
 * to end it. Standing uses no state of the bank and works only on the entries it is given.
 */
#include "audio/battle_sound_bank.h"

#include "platform/audio/audio_settings.h"
#include "platform/core/random.h"
#include "services/util/scene_object_util.h"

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
    // PlayScheduled expects a point in time on the audio clock, so the delay is added to the
    // current DSP time.
    sound->PlayScheduled(AudioSettings::DspTime() + delay);
  } else {
    sound->Play();
  }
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

// In the loop, IsClose can only turn true, and NotBehind and AllEqual can only turn false. With 10
// points against 10 and 4, the second comparison clears AllEqual but leaves NotBehind alone.
Standing::Standing(const Entry& own, const std::vector<Entry>& entries, int margin) {
  for (const Entry& other : entries) {
    if (other.Side == own.Side) continue;
    // One near rival is enough, and the limit is exclusive: with a margin of 7, a difference of 6
    // is close and 7 is not.
    IsClose |= std::abs(own.Score - other.Score) < margin;
    NotBehind &= own.Score >= other.Score;
    AllEqual &= own.Score == other.Score;
  }
}
bool Standing::LeadsByGap(EntityId own, std::vector<Entry> entries, int gap) {
  if (entries.size() < 2) return false;
  SafeSort(entries, [](const Entry& a, const Entry& b) { return a.Score < b.Score; });
  return entries[0].Side == own && std::abs(entries[1].Score - entries[0].Score) >= gap;
}

}  // namespace game
