/*
 * Spawns an effect at most once per 0.5 s and rotates through its clips. The component is enabled
 * only during the cooldown, which Update counts down before it disables the component again.
 */
#include "audio/weapons/shot_sounds.h"

namespace game {

REGISTER(RotatingClipSoundEffect);
REGISTER(PlainSoundEffect);

void RotatingClipSoundEffect::SpawnAt(const Vector3& position) {
  if (Cooldown > 0) return;
  EffectSpawner::SpawnAt(position);
  Cooldown = 0.5f;
  SetEnabled(true);
}
void RotatingClipSoundEffect::OnEffectSpawned(const Ref<AudioSource>& sound) {
  sound->Clip = At(Clips, NextClip);
  NextClip = (NextClip + 1) % static_cast<int>(Clips.size());
  sound->Play();
}
void RotatingClipSoundEffect::Update() {
  Cooldown -= Time::DeltaTime();
  if (Cooldown > 0) return;
  Cooldown = -1;
  SetEnabled(false);
}

}  // namespace game
