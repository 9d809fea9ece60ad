#pragma once

#include "battle/world/effects/effect_instance.h"
#include "platform/audio/audio_source.h"

namespace game {

class IEngine;

/// Creates and places effects. Does nothing if an effect cannot be created.
struct EffectPlacement {
  /// Returns an inactive effect that still has to be placed, or null if it cannot be created.
  static Ref<GameObject> Request(IEngine& system, const Ref<GameObject>& prefab, float lifetime = -1);
  static void Show(const Ref<GameObject>& effect, const Vector3& position, const Quaternion& rotation);

  static void RequestEffectAt(IEngine& system, const Vector3& position, const Ref<GameObject>& prefab, float lifetime);
};

/// On objects that leave behind an effect with a sound.
class EffectSpawner : public Behaviour {
 public:
  Ref<Component> EffectPrefab;  // any component of the prefab
  float Lifetime = 2;           // seconds
  FIELDS(Behaviour, EffectPrefab, Lifetime)

  virtual void SpawnAt(const Vector3& position);
  virtual void OnEffectSpawned(const Ref<AudioSource>& sound) = 0;
};

}  // namespace game
