#pragma once

#include "framework/entity.h"

namespace game {

struct TargetHit;

/// A copy of a TargetHit that can be kept. A TargetHit itself is reused in the next frame.
struct HitSnapshot {
  std::shared_ptr<IEntity> Entity, Owner;  // the hit entity and its owner
  Vector3 Point;                           // in the local space of the hit object
  Vector3 Position;                        // of the hit object
  float Distance = 0;
  Vector3 Direction;  // of the ray
  RECORD(Entity, Owner, Point, Position, Distance, Direction)

  std::string ToText() const;
};

struct SnapshotMapper {
  static HitSnapshot Map(const TargetHit& hit);
  template <class List>
  static std::vector<HitSnapshot> MapAll(const List& hits) {  // accepts hits, and pointers to hits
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
