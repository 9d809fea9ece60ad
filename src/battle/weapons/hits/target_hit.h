#pragma once

#include "framework/entity.h"

namespace game {

/// A ray met an entity that counts as a target. Belongs to a pool: what outlives the targeting pass is a HitSnapshot.
struct TargetHit {
  bool IsValid = true;
  std::shared_ptr<IEntity> Entity, OwnerEntity;
  Vector3 Point;
  Vector3 LocalPoint;      // in the space of the hit object, 1 mm off its surface
  Vector3 ObjectPosition;  // of the hit object
  Vector3 Direction;       // of the ray
  float Distance = 0;      // along the ray, with all its turns
  float Weight = 0;
  int PierceIndex = 0;  // how many targets the ray had passed before

  TargetHit& Init(std::shared_ptr<IEntity> entity, std::shared_ptr<IEntity> owner);  // keeps the last two numbers
  TargetHit& Reset() { return Init(nullptr, nullptr); }
  void Set(std::shared_ptr<IEntity> entity, std::shared_ptr<IEntity> owner);
  std::string ToText() const;
};

/// The surface, no target, where a ray ended.
struct StaticHit {
  Vector3 Point, Normal;
  RECORD(Point, Normal)
  std::string ToText() const;
};

}  // namespace game
