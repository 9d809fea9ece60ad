#pragma once

#include "framework/component.h"
#include "framework/entity.h"
#include "net/protocol/shared_marker.h"

namespace game {

// The server adds one of these to ask for something once.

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

/// For a module to be chosen, and then looked at.
struct SignalTargetComponent : PlainComponent, SharedMarker {
  std::shared_ptr<IEntity> Target;
  FIELDS(PlainComponent, Target)
};

/// On an owned item with a quantity: for one piece of it to be used, or all.
struct UseOneRequestComponent : PlainComponent, SharedMarker {};
struct UseAllRequestComponent : PlainComponent, SharedMarker {};

}  // namespace game
