#pragma once

#include "framework/entity.h"
#include "framework/event.h"

namespace game {

/// To a weapon: checks that `Targets` is empty or contains only the weapon. Otherwise throws InvalidOperationError.
struct SingleTargetCheck : EcsEvent {
  std::vector<std::shared_ptr<IEntity>> Targets;
  FIELDS(EcsEvent, Targets)
};

}  // namespace game
