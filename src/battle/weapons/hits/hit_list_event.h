#pragma once

#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/hits/target_hit.h"
#include "battle/weapons/timestamps.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// To the weapon: what a shot has hit.
struct HitListEvent : TimestampedEvent, SharedMarker {
  std::vector<HitSnapshot> Hits;     // targets, in the order in which the ray hit them
  std::optional<StaticHit> Surface;  // surface where the ray ended
  float Factor = 0;
  FIELDS(TimestampedEvent, Hits, Surface, Factor)

  HitListEvent() = default;
  HitListEvent(std::vector<HitSnapshot> hits, std::optional<StaticHit> surface)
      : Hits(std::move(hits)), Surface(std::move(surface)) {}
  virtual std::string ToText() const;
};

}  // namespace game
