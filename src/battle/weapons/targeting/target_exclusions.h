#pragma once

#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// On a weapon: the entities that it never aims at.
struct TargetExclusions : PlainComponent, SharedMarker {
  OrderedSet<std::shared_ptr<IEntity>> Entities;
  FIELDS(PlainComponent, Entities)

  bool Contains(IEntity& entity) const { return Entities.Contains(entity.Share()); }
};

}  // namespace game
