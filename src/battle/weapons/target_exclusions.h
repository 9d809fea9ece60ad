#pragma once

#include "framework/entity.h"

namespace game {

/// On a weapon that never aims at these.
struct TargetExclusions : PlainComponent {
  OrderedSet<std::shared_ptr<IEntity>> Entities;
  FIELDS(PlainComponent, Entities)

  bool Contains(IEntity& entity) const { return Entities.Contains(entity.Share()); }
};

}  // namespace game
