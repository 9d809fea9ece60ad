#pragma once

#include "framework/component.h"
#include "framework/event.h"
#include "net/protocol/shared_marker.h"
#include "platform/physics/physics.h"
#include "services/math/game_layers.h"

namespace game {

struct BarrelPose;

/// On weapons that check whether their target is visible.
struct LineOfSightSettings : PlainComponent, SharedMarker {
  // Layers that block the barrel; layers that hide the target.
  int BarrelMask = LayerMasks::Surfaces, TargetMask = LayerMasks::Surfaces;
  FIELDS(PlainComponent, BarrelMask, TargetMask)

  std::vector<Ref<GameObject>> Ignore;  // objects that block and hide nothing
};

/// To the weapon and its target: checks whether the target is visible.
struct LineOfSightCheckEvent : EcsEvent {};

// The result of a LineOfSightCheckEvent, on the weapon.
struct TargetVisible : PlainComponent {};
struct TargetBlocked : PlainComponent {};
struct BarrelObstructed : PlainComponent {
  Vector3 Point, Normal;
  Ref<GameObject> HitObject;
  FIELDS(PlainComponent, Point, Normal, HitObject)
};

struct LineOfSight {
  using Ignored = std::vector<Ref<GameObject>>;
  static bool IsTargetBlocked(const BarrelPose& barrel, int mask, const Vector3& target, const Ignored& ignored);
  static bool IsBarrelObstructed(const BarrelPose& barrel, int mask, RaycastHit& hit, const Ignored& ignored);
};

}  // namespace game
