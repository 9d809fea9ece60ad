#pragma once

#include "battle/world/effects/effect_placement.h"

namespace game {

/// Leaves an effect behind that sounds different each time, but not too often.
class RotatingClipSoundEffect : public EffectSpawner {
 public:
  std::vector<Ref<AudioClip>> Clips;  // played in turn
  FIELDS(EffectSpawner, Clips)
  int NextClip = 0;
  float Cooldown = -1;  // seconds until the next one can appear; below 0 it can

  void Awake() override { SetEnabled(false); }
  void Update() override;
  void SpawnAt(const Vector3& position) override;
  void OnEffectSpawned(const Ref<AudioSource>& sound) override;
};

class PlainSoundEffect : public EffectSpawner {
 public:
  void OnEffectSpawned(const Ref<AudioSource>& sound) override { sound->Play(); }
};

}  // namespace game
