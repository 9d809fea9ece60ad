#pragma once

#include "battle/weapons/target_hit.h"
#include "framework/component.h"
#include "net/protocol/shared_marker.h"
#include "services/hits/hit_snapshot.h"

namespace game {

/// The last configuration of a weapon to arrive: whatever a weapon needs is added on it.
struct WeaponKindComponent : PlainComponent, SharedMarker {
  std::uint8_t Kind = 0;
  FIELDS(PlainComponent, Kind)
};

/// Seconds until the next shot.
struct ShotCooldown : PlainComponent {
  float Value = 0;
  FIELDS(PlainComponent, Value)
};

/// On a weapon while it has a target.
struct CurrentTarget : PlainComponent {
  std::optional<HitSnapshot> Target;
  std::optional<StaticHit> Surface;
  FIELDS(PlainComponent, Target, Surface)
};

}  // namespace game
