#pragma once

#include "audio/players/sound_player.h"

namespace game {

/// A sound that a prefab names for its entity, and the instance that is made of it.
class SoundSlot : public Behaviour {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)

  Ref<AudioSource> Source;  // of the instance

  virtual void Play() { Source->Play(); }
  virtual void Stop() { Source->Stop(); }

  void SpawnInto(const Ref<Transform>& parent);   // at its place, with the rotation of the prefab
  void SpawnUnder(const Ref<Transform>& parent);  // and with its rotation

 protected:
  virtual void Adopt(GameObject& instance);
};

/// Keeps a part of the instance as well.
template <class T>
class PrefabInstanceSlot : public SoundSlot {
 public:
  FIELDS(SoundSlot)
  Ref<T> Instance;  // none when the prefab has no such part

 protected:
  void Adopt(GameObject& instance) override {
    SoundSlot::Adopt(instance);
    Instance = instance.GetComponent<T>();
  }
};

/// Starts at full volume, and fades out.
class PlayerSlot : public PrefabInstanceSlot<SoundPlayer> {
 public:
  FIELDS(PrefabInstanceSlot<SoundPlayer>)
  const Ref<SoundPlayer>& Player() const { return Instance; }

  void Play() override { Player()->PlayNow(); }
  void Stop() override { Player()->FadeOut(); }
};

}  // namespace game
