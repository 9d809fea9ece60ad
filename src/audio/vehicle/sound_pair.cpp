/*
 * Instantiates the two sounds of a part under one parent and copies the configured delays and
 * start times to their players. Init must run first, because ApplyToBoth, PlayFirst and PlaySecond
 * dereference the players that it stores.
 */
#include "audio/vehicle/sound_pair.h"

namespace game {

static Ref<SoundPlayer> SpawnPlayer(const Ref<GameObject>& prefab, const Ref<Transform>& parent) {
  Ref<GameObject> sound = Object::Instantiate(prefab, parent, true);
  sound->GetTransform()->SetLocalPosition(Vector3::Zero);
  sound->GetTransform()->SetLocalRotation(Quaternion::Identity);
  return sound->GetComponent<SoundPlayer>();
}

void PairedPartSettings::Init(const Ref<Transform>& parent) {
  FirstPlayer = SpawnPlayer(FirstPrefab, parent);
  SecondPlayer = SpawnPlayer(SecondPrefab, parent);
}

void PairedPartSettings::ApplyToBoth() {
  FirstPlayer->StartDelay = FirstStartDelay;
  SecondPlayer->StartDelay = SecondStartDelay;
  FirstPlayer->StartTime = FirstStartTime;
  SecondPlayer->StartTime = SecondStartTime;
}

}  // namespace game
