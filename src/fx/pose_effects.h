#pragma once

#include "framework/component.h"
#include "platform/audio/audio_source.h"

namespace game {

// Effects that last as long as a component of their entity.

/// Appears at the entity's EffectPoseComponent.
struct PosePrefabComponent : PlainComponent {
  Ref<Object> Prefab;  // only a game object is shown
  FIELDS(PlainComponent, Prefab)
};
struct EffectPoseComponent : PlainComponent {
  Vector3 Position, EulerAngles;  // degrees
  FIELDS(PlainComponent, Position, EulerAngles)
};

/// Appears at the entity's EffectAimPoseComponent, and follows it.
struct OrientedPrefabComponent : PlainComponent {
  Ref<GameObject> Prefab;
  FIELDS(PlainComponent, Prefab)
};
struct EffectAimPoseComponent : PlainComponent {
  Vector3 Position, Direction;
  FIELDS(PlainComponent, Position, Direction)
};

/// On weapons whose shots go to a place of the player's choice: shows it.
class PointEffectComponent : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0;  // seconds
  FIELDS(Behaviour, Prefab, Lifetime)
};

/// Which prefab of the scene's table an entity shows.
struct EffectKindComponent : PlainComponent {
  std::uint8_t Kind = 0, SubKind = 0;
  FIELDS(PlainComponent, Kind, SubKind)
};
struct KindPrefabsComponent : PlainComponent {
  Ref<GameObject> PrefabA, PrefabB, PrefabC, PrefabD, PrefabE, PrefabF, PrefabG;
  FIELDS(PlainComponent, PrefabA, PrefabB, PrefabC, PrefabD, PrefabE, PrefabF, PrefabG)
};
struct SelectedPrefabComponent : PlainComponent {
  Ref<GameObject> Prefab;
  FIELDS(PlainComponent, Prefab)
};

/// Sounds once at the entity's object, when it is added.
struct SoundEffectComponent : PlainComponent {
  Ref<AudioSource> Source;  // of a prefab
  FIELDS(PlainComponent, Source)
};

/// On effects that are used again: their parts begin where the prefab has them.
class ChildPoseSnapshot : public Behaviour {
 public:
  std::vector<Vector3> LocalPositions;
  std::vector<Quaternion> LocalRotations;

  void Awake() override { CapturePose(); }
  void OnEnable() override { RestorePose(); }
  void CapturePose();
  void RestorePose();
};

}  // namespace game
