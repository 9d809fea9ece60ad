#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Effects that exist as long as a component of their entity.

/// Shows a prefab at the entity's EffectPoseComponent.
struct PosePrefabComponent : PlainComponent {
  Ref<Object> Prefab;  // ignored if it is not a game object
  FIELDS(PlainComponent, Prefab)
};
struct EffectPoseComponent : PlainComponent, SharedMarker {
  Vector3 Position, EulerAngles;  // angles in degrees
  FIELDS(PlainComponent, Position, EulerAngles)
};

/// Shows a prefab at the entity's EffectAimPoseComponent, and moves it with that component.
struct OrientedPrefabComponent : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct EffectAimPoseComponent : PlainComponent, SharedMarker {
  Vector3 Position, Direction;
  FIELDS(PlainComponent, Position, Direction)
};

/// On weapons that fire at a place selected by the player: an effect at that place.
class PointEffectComponent : public Behaviour, public IComponent {
 public:
  Ref<GameObject> Prefab;
  float Lifetime = 0;  // seconds
  FIELDS(Behaviour, Prefab, Lifetime)
};

/// Selects a prefab from the map's table. The entity shows the prefab at its EffectPoseComponent.
struct EffectKindComponent : PlainComponent, SharedMarker {
  std::uint8_t Kind = 0, SubKind = 0;
  FIELDS(PlainComponent, Kind, SubKind)
};
/// On an object of the map: the table of prefabs for EffectKindComponent.
struct KindPrefabsComponent : Behaviour, IComponent {
  Ref<GameObject> PrefabA, PrefabB, PrefabC, PrefabD, PrefabE, PrefabF, PrefabG;
  FIELDS(Behaviour, PrefabA, PrefabB, PrefabC, PrefabD, PrefabE, PrefabF, PrefabG)
};
struct SelectedPrefabComponent : PlainComponent {
  Ref<GameObject> Prefab;
  FIELDS(PlainComponent, Prefab)
};

}  // namespace game
