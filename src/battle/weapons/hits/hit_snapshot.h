#pragma once

#include "framework/entity.h"

namespace game {

struct TargetHit;

/// What was hit, for good: hits of a targeting pass are recycled.
struct HitSnapshot {
  std::shared_ptr<IEntity> Entity, Owner;  // what was hit, and whose it is
  Vector3 Point;                           // in the space of the hit object
  Vector3 Position;                        // of the hit object
  float Distance = 0;
  Vector3 Direction;  // of the ray
  RECORD(Entity, Owner, Point, Position, Distance, Direction)

  std::string ToText() const;
};

struct SnapshotMapper {
  static HitSnapshot Map(const TargetHit& hit);
  template <class List>
  static std::vector<HitSnapshot> MapAll(const List& hits) {  // of hits, or of pointers to them
    std::vector<HitSnapshot> all;
    all.reserve(hits.size());
    for (auto& hit : hits) {
      if constexpr (requires { *hit; }) {
        if (!hit) ThrowNullReference("hit");
        all.push_back(Map(*hit));
      } else {
        all.push_back(Map(hit));
      }
    }
    return all;
  }
};

}  // namespace game
