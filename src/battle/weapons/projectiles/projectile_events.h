#pragma once

#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"

namespace game {

// To a projectile that has reached a surface or a target, or has bounced off a surface.

struct ProjectileSurfaceEvent : EcsEvent {
  Vector3 Point;
  FIELDS(EcsEvent, Point)
};
struct ProjectileTargetEvent : EcsEvent {
  Vector3 Point;
  std::shared_ptr<IEntity> Target;
  FIELDS(EcsEvent, Point, Target)
};
struct ProjectileBounceEvent : EcsEvent {
  Vector3 Point;
  FIELDS(EcsEvent, Point)
};

/// The hits of a projectile or a blast.
struct ProjectileHitListEvent : TimestampedEvent, SharedMarker {
  std::vector<HitSnapshot> Hits;
  int WeaponValue = 0;
  FIELDS(TimestampedEvent, Hits, WeaponValue)
};

}  // namespace game
