/*
 * Turns reused hits into lasting copies and into text.
 */
#include "battle/weapons/hits/hit_snapshot.h"

#include "battle/weapons/hits/target_hit.h"

namespace game {

std::string HitSnapshot::ToText() const { return FormatText("{0} at {1}", Entity, Position); }

// Point comes from LocalPoint; the hit's own Point, Weight and PierceIndex are not kept.
HitSnapshot SnapshotMapper::Map(const TargetHit& hit) {
  return {.Entity = hit.Entity,
          .Owner = hit.OwnerEntity,
          .Point = hit.LocalPoint,
          .Position = hit.ObjectPosition,
          .Distance = hit.Distance,
          .Direction = hit.Direction};
}

}  // namespace game
