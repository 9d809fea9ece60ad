#pragma once

#include "battle/world/effects/effect_instance.h"
#include "platform/audio/audio_source.h"

namespace game {

class IEngine;

/// Puts effects somewhere. Where there is no effect to be had, nothing happens.
struct EffectPlacement {
  /// Neither placed nor active yet; none when it cannot be made.
  static Ref<GameObject> Request(IEngine& system, const Ref<GameObject>& prefab, float lifetime = -1);
  static void Show(const Ref<GameObject>& effect, const Vector3& position, const Quaternion& rotation);

  static void RequestEffectAt(IEngine& system, const Vector3& position, const Ref<GameObject>& prefab, float lifetime);
};

/// On whatever leaves an effect with a sound behind.
class EffectSpawner : public Behaviour {
 public:
  Ref<Component> EffectPrefab;  // any component of the prefab
  float Lifetime = 2;           // seconds
  FIELDS(Behaviour, EffectPrefab, Lifetime)

  virtual void SpawnAt(const Vector3& position);
  virtual void OnEffectSpawned(const Ref<AudioSource>& sound) = 0;
};

}  // namespace game
