#pragma once

#include "audio/players/sound_player.h"

namespace game {

/// A sound of an entity: the prefab, and the instance that is created from it.
class SoundSlot : public Behaviour {
 public:
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)

  Ref<AudioSource> Source;  // source of the instance

  virtual void Play() { Source->Play(); }
  virtual void Stop() { Source->Stop(); }

  void SpawnInto(const Ref<Transform>& parent);   // at the parent's position, with the rotation of the prefab
  void SpawnUnder(const Ref<Transform>& parent);  // at the parent's position, with the parent's rotation

 protected:
  virtual void Adopt(GameObject& instance);
};

/// Also stores a component of the instance.
template <class T>
class PrefabInstanceSlot : public SoundSlot {
 public:
  FIELDS(SoundSlot)
  Ref<T> Instance;  // null if the prefab has no such component

 protected:
  void Adopt(GameObject& instance) override {
    SoundSlot::Adopt(instance);
    Instance = instance.GetComponent<T>();
  }
};

/// A sound that starts at full volume, and stops with a fade.
class PlayerSlot : public PrefabInstanceSlot<SoundPlayer> {
 public:
  FIELDS(PrefabInstanceSlot<SoundPlayer>)
  const Ref<SoundPlayer>& Player() const { return Instance; }

  void Play() override { Player()->PlayNow(); }
  void Stop() override { Player()->FadeOut(); }
};

}  // namespace game
