#pragma once

#include "audio/mixing/audio_fader.h"
#include "framework/component.h"
#include "platform/graphics/material.h"

namespace game {

/// Sounds that continue after their scene was unloaded. Destroyed with the last sound.
class PersistentSoundGroup : public Behaviour {
 public:
  std::vector<Ref<AudioFader>> Faders;
  FIELDS(Behaviour, Faders)

  void PlayAll();
  void StopAll();
  void DestroyIfEmpty();

  void Awake() override { SetEnabled(false); }
  void Update() override { DestroyIfEmpty(); }
};

// On a model: prefabs that are created at its position and survive a change of scenes.
struct PersistentSoundPrefab : Behaviour, IComponent {
  Ref<PersistentSoundGroup> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct PersistentObjectPrefab : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};

struct PersistentSoundComponent : PlainComponent {
  Ref<PersistentSoundGroup> Group;
};
struct PersistentObjectComponent : PlainComponent {
  Ref<GameObject> Object;
};

// Copies of models without bones.

struct StaticCopyParent : Behaviour {};  // copies below this object have no StaticCopyExtra
struct StaticCopyExtra : Behaviour {};
struct StaticCopyCompanion : Behaviour {
  bool Flag = true;
  FIELDS(Behaviour, Flag)
};

/// Copies the mesh of another object to its own, with a single material.
class StaticMeshCopy : public Behaviour {
 public:
  Ref<platform::Shader> Shader;
  FIELDS(Behaviour, Shader)

  void CopyFrom(const Ref<GameObject>& source);
  bool ClearCompanionFlag();  // returns false if the object has no StaticCopyCompanion
};

}  // namespace game
