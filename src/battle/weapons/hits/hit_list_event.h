#pragma once

#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/hits/target_hit.h"
#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// A shot hit something.
struct HitListEvent : TimestampedEvent, SharedMarker {
  std::vector<HitSnapshot> Hits;     // targets, in the order in which the ray met them
  std::optional<StaticHit> Surface;  // where it ended
  float Factor = 0;
  FIELDS(TimestampedEvent, Hits, Surface, Factor)

  HitListEvent() = default;
  HitListEvent(std::vector<HitSnapshot> hits, std::optional<StaticHit> surface)
      : Hits(std::move(hits)), Surface(std::move(surface)) {}
  virtual std::string ToText() const;
};

}  // namespace game
