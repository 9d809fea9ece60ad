#pragma once

#include "audio/mixing/audio_fader.h"
#include "framework/component.h"
#include "platform/graphics/material.h"

namespace game {

/// Sounds that go on when their scene has gone, until the last one has removed itself.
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

// On a model: what is made where it stands, and outlives its scene.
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

// Copies without bones.

struct StaticCopyParent : Behaviour {};  // below it copies have no StaticCopyExtra
struct StaticCopyExtra : Behaviour {};
struct StaticCopyCompanion : Behaviour {
  bool Flag = true;
  FIELDS(Behaviour, Flag)
};

/// Makes its object a copy of another one's mesh, with one material.
class StaticMeshCopy : public Behaviour {
 public:
  Ref<platform::Shader> Shader;
  FIELDS(Behaviour, Shader)

  void CopyFrom(const Ref<GameObject>& source);
  bool ClearCompanionFlag();  // false without a companion
};

}  // namespace game
