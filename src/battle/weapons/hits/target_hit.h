#pragma once

#include "framework/entity.h"

namespace game {

/// A hit of a ray on a target. Reused in the next frame: use a HitSnapshot to keep the data.
struct TargetHit {
  bool IsValid = true;
  std::shared_ptr<IEntity> Entity, OwnerEntity;
  Vector3 Point;
  Vector3 LocalPoint;      // in the local space of the hit object, 1 mm above its surface
  Vector3 ObjectPosition;  // position of the hit object
  Vector3 Direction;       // direction of the ray
  float Distance = 0;      // length of the ray up to the hit, including all ricochets
  float Weight = 0;
  int PierceIndex = 0;  // number of targets that the ray has hit before

  TargetHit& Init(std::shared_ptr<IEntity> entity, std::shared_ptr<IEntity> owner);  // keeps Distance and PierceIndex
  TargetHit& Reset() { return Init(nullptr, nullptr); }
  void Set(std::shared_ptr<IEntity> entity, std::shared_ptr<IEntity> owner);
  std::string ToText() const;
};

/// The surface where a ray ended, if the ray did not end at a target.
struct StaticHit {
  Vector3 Point, Normal;
  RECORD(Point, Normal)
  std::string ToText() const;
};

}  // namespace game
