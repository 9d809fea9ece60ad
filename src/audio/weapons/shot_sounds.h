#pragma once

#include "battle/world/effects/effect_placement.h"

namespace game {

/// Creates an effect with a different sound each time, but at most twice a second.
class RotatingClipSoundEffect : public EffectSpawner {
 public:
  std::vector<Ref<AudioClip>> Clips;  // played one after the other
  FIELDS(EffectSpawner, Clips)
  int NextClip = 0;
  float Cooldown = -1;  // seconds until the next effect can appear; negative if there is nothing to wait for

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
