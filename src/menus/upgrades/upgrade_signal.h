#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// Selects and highlights the module `Target`.
struct SignalTargetComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Target;
  FIELDS(PlainComponent, Target)
};

}  // namespace game
