#pragma once

#include "framework/component.h"
#include "net/protocol/shared_marker.h"

namespace game {

// Effects that last as long as a component of their entity.

/// Appears at the entity's EffectPoseComponent.
struct PosePrefabComponent : PlainComponent {
  Ref<Object> Prefab;  // only a game object is shown
  FIELDS(PlainComponent, Prefab)
};
struct EffectPoseComponent : PlainComponent, SharedMarker {
  Vector3 Position, EulerAngles;  // degrees
  FIELDS(PlainComponent, Position, EulerAngles)
};

/// Appears at the entity's EffectAimPoseComponent, and follows it.
struct OrientedPrefabComponent : Behaviour, IComponent {
  Ref<GameObject> Prefab;
  FIELDS(Behaviour, Prefab)
};
struct EffectAimPoseComponent : PlainComponent, SharedMarker {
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

/// Which prefab of the scene's table an entity shows at its EffectPoseComponent.
struct EffectKindComponent : PlainComponent, SharedMarker {
  std::uint8_t Kind = 0, SubKind = 0;
  FIELDS(PlainComponent, Kind, SubKind)
};
/// That table, on an object of the map.
struct KindPrefabsComponent : Behaviour, IComponent {
  Ref<GameObject> PrefabA, PrefabB, PrefabC, PrefabD, PrefabE, PrefabF, PrefabG;
  FIELDS(Behaviour, PrefabA, PrefabB, PrefabC, PrefabD, PrefabE, PrefabF, PrefabG)
};
struct SelectedPrefabComponent : PlainComponent {
  Ref<GameObject> Prefab;
  FIELDS(PlainComponent, Prefab)
};

}  // namespace game
