#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

/// For another entity of the same template and configuration, with this component.
struct SpawnRequestComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IComponent> Payload;
  FIELDS(PlainComponent, Payload)
};

/// For another entity to have this component too, until the request is removed.
struct ComponentLinkComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IComponent> Linked;
  std::shared_ptr<IEntity> Target;
  FIELDS(PlainComponent, Linked, Target)
};

}  // namespace game
